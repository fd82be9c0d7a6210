#!/usr/bin/python3
"""Makes a font of coloured pictures: emoji_font.py FOLDER out.ttf

The folder holds one square PNG for each character, named by its code points: 1f3f4-200d-2620-fe0f.png.
Needs python3-fonttools.
"""
import pathlib
import struct
import sys

from fontTools.feaLib.builder import addOpenTypeFeaturesFromString
from fontTools.fontBuilder import FontBuilder
from fontTools.ttLib import newTable
from fontTools.ttLib.tables.sbixGlyph import Glyph as Picture
from fontTools.ttLib.tables.sbixStrike import Strike
from fontTools.ttLib.tables._g_l_y_f import Glyph

EM = 1024
WIDTH = 1270      # of a character, in parts of EM; the picture is somewhat smaller
PICTURE = 1200
BELOW_LINE = 250


def glyph_name(points):
    return "u" + "_".join(f"{p:x}" for p in points)


def main(folder, out):
    files = {}
    for file in sorted(pathlib.Path(folder).glob("*.png")):
        files[tuple(int(p, 16) for p in file.stem.split("-"))] = file
    marks = [0x200D, 0xFE0F]
    # A picture of several characters is a ligature of them; a trailing "show it coloured" needs no glyph of its own.
    singles = {tuple(p for p in points if p != 0xFE0F): file for points, file in files.items()}
    parts = {p for points in singles for p in points}
    characters = sorted(parts | set(marks))
    joined = [points for points in singles if len(points) > 1]

    order = [".notdef"] + [glyph_name([c]) for c in characters] + [glyph_name(p) for p in joined]
    font = FontBuilder(EM, isTTF=True)
    font.setupGlyphOrder(order)
    font.setupCharacterMap({c: glyph_name([c]) for c in characters})
    font.setupGlyf({name: Glyph() for name in order})
    font.setupHorizontalMetrics({name: (0 if name in map(lambda m: glyph_name([m]), marks) else WIDTH, 0) for name in order})
    font.setupHorizontalHeader(ascent=950, descent=-BELOW_LINE)
    font.setupNameTable({"familyName": "Sea Emoji", "styleName": "Regular"})
    font.setupOS2(sTypoAscender=950, sTypoDescender=-BELOW_LINE)
    font.setupPost()

    rules = [f"sub {' '.join(glyph_name([c]) for c in p)} by {glyph_name(p)};" for p in joined]
    shown = [f"sub {glyph_name([c])} {glyph_name([0xFE0F])} by {glyph_name([c])};" for c in characters if c not in marks]
    addOpenTypeFeaturesFromString(
        font.font,
        "languagesystem DFLT dflt;\n"
        "feature ccmp { lookup plain { " + " ".join(shown) + " } plain; lookup join { " + " ".join(rules) + " } join; } ccmp;")

    pixels = struct.unpack(">I", next(iter(files.values())).read_bytes()[16:20])[0]
    strike = Strike(ppem=round(pixels * EM / PICTURE), resolution=72)
    for points, file in singles.items():
        name = glyph_name(points)
        strike.glyphs[name] = Picture(
            graphicType="png ", glyphName=name, imageData=file.read_bytes(),
            originOffsetX=round(pixels * (WIDTH - PICTURE) / 2 / PICTURE), originOffsetY=-round(pixels * BELOW_LINE / PICTURE))
    font.font["sbix"] = table = newTable("sbix")
    table.version, table.flags, table.strikes = 1, 1, {strike.ppem: strike}
    font.save(out)


main(*sys.argv[1:])
