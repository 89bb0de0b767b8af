/*
 * Builds the bytes of a small TrueType font in memory. Write fills one byte array per table
 * through Pack and Writer, then puts the table directory and the padded tables into the file; Make
 * passes the result to FontFile.Read. The tables depend on each other: the number of glyphs, the
 * width and the 34 bytes per outline recur in several of them and must change together. With
 * isVariable, three more tables add a weight axis.
 */
using System.Buffers.Binary;
using System.Text;
using Nightlore.Engine;

namespace Nightlore.Tests.Text;

/// <summary>Makes a font file with just the given characters, each a box, so that tests know which characters a font lacks.</summary>
internal static class TinyFont
{
    /// <summary>
    /// Widths and heights are in these units: a regular character is 600 wide, so at size 100 it
    /// takes 60.
    /// </summary>
    private const short UnitsPerEm = 1000;

    public static FontFile Make(string characters, bool bold = false, string family = "Tiny") => FontFile.Read(Write(characters, bold, family));

    /// <param name="isVariable">One file for all weights: at the greatest, 900, all characters are 300 units wider.</param>
    public static byte[] Write(string characters, bool bold, string family, bool isVariable = false)
    {
        // Sorted and without duplicates, because the character map needs ascending codes; "baa"
        // gives a and b, as glyphs 1 and 2. Runes keep a character beyond 16 bits as one code.
        var codes = characters.EnumerateRunes().Select(x => x.Value).Distinct().Order().ToArray();
        // Glyph 0 stands for missing characters, so the glyph of a character is its index plus
        // one.
        var glyphs = codes.Length + 1;
        var width = (short)(bold ? 900 : 600);
        // Ordinal order puts capitals first, so OS/2 comes before cmap, as the table directory
        // needs it.
        var tables = new SortedDictionary<string, byte[]>(StringComparer.Ordinal)
        {
            ["OS/2"] = Pack(
                w => w.Short(0, width, bold ? 700 : 400, 5, 0).Zeros(20).Zeros(2 + 10 + 16 + 4).Short(bold ? 0x20 : 0x40, 0, 0xFFFF, 800, -200, 0, 800, 200)),
            ["cmap"] = Pack(w =>
            {
                w.Short(0, 1, 3, 10).Int(12).Short(12, 0).Int(16 + 12 * codes.Length, 0, codes.Length);
                for (var i = 0; i < codes.Length; i++)
                    w.Int(codes[i], codes[i], i + 1);
            }),
            ["glyf"] = Pack(w =>
            {
                // Seventeen numbers of two bytes make 34 per outline: one contour of four points,
                // given as steps, from (0, 0) to (0, 700), (width, 700) and (width, 0).
                for (var i = 0; i < codes.Length; i++)
                    w.Short(1, 0, 0, width, 700, 3, 0, 0x0101, 0x0101, 0, 0, width, 0, 0, 700, 0, -700);
            }),
            ["head"] = Pack(w => w.Int(0x10000, 0x10000, 0, 0x5F0F3CF5).Short(0, UnitsPerEm).Zeros(16).Short(0, 0, width, 700, bold ? 1 : 0, 8, 2, 1, 0)),
            ["hhea"] = Pack(w => w.Int(0x10000).Short(800, -200, 0, width, 0, 0, width, 1, 0, 0, 0, 0, 0, 0, 0, glyphs)),
            ["hmtx"] = Pack(w =>
            {
                for (var i = 0; i < glyphs; i++)
                    w.Short(width, 0);
            }),
            ["loca"] = Pack(w =>
            {
                // One more offset than there are glyphs. Glyph 0 begins and ends at 0 and so has
                // no outline; two characters give 0, 0, 34, 68.
                w.Int(0);
                for (var i = 0; i <= codes.Length; i++)
                    w.Int(34 * i);
            }),
            ["maxp"] = Pack(w => w.Int(0x10000).Short(glyphs, 4, 1, 0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 0)),
            ["name"] = Pack(w => w.Short(0, 1, 18, 3, 1, 0x409, 1, family.Length * 2, 0).Bytes(Encoding.BigEndianUnicode.GetBytes(family))),
            ["post"] = Pack(w => w.Int(0x30000).Zeros(28)),
        };

        if (isVariable)
        {
            tables["fvar"] = Pack(w => w.Int(0x10000).Short(16, 2, 1, 20, 0, 8).Bytes("wght"u8.ToArray()).Int(400 << 16, 400 << 16, 900 << 16).Short(0, 256));
            // The offsets are all zero, so no outline changes with the weight; only the advance
            // widths do, through HVAR.
            tables["gvar"] =
                Pack(w => w.Int(0x10000).Short(1, 0).Int(20 + 2 * (glyphs + 1)).Short(glyphs, 0).Int(20 + 2 * (glyphs + 1)).Zeros(2 * (glyphs + 1)));
            tables["HVAR"] = Pack(w =>
            {
                // The region peaks at 0x4000, which means 1.0 and is reached at weight 900. The
                // 300 applies in full there and by half, 150, at weight 650.
                w.Int(0x10000, 20, 0, 0, 0).Short(1).Int(12).Short(1).Int(22).Short(1, 1, 0, 0x4000, 0x4000).Short(glyphs, 1, 1, 0);
                for (var i = 0; i < glyphs; i++)
                    w.Short(300);
            });
        }

        return Pack(file =>
        {
            // 128 and 3 belong to 8, the greatest power of two within the table count. That holds
            // for 8 to 15 tables; here there are 10 or 13.
            file.Int(0x10000).Short(tables.Count, 128, 3, tables.Count * 16 - 128);
            var at = 12 + 16 * tables.Count;
            foreach (var (name, table) in tables)
            {
                file.Bytes(Encoding.ASCII.GetBytes(name)).Int(0, at, table.Length);
                // Tables start at multiples of four, while the directory keeps the true length: 78
                // bytes take up 80. The padding written below must agree, and -78 & 3 is 2.
                at += (table.Length + 3) & ~3;
            }
            foreach (var table in tables.Values)
                file.Bytes(table).Zeros(-table.Length & 3);
        });
    }

    private static byte[] Pack(Action<Writer> write)
    {
        var writer = new Writer();
        write(writer);
        return writer.ToArray();
    }

    /// <summary>Writes numbers with the highest byte first, as font files need them.</summary>
    private sealed class Writer
    {
        private readonly MemoryStream stream = new();

        public Writer Short(params int[] values)
        {
            Span<byte> bytes = stackalloc byte[2];
            foreach (var value in values)
            {
                // Keeps the low 16 bits, so that both -200 and 0xFFFF can be passed; -200 becomes
                // 0xFF38.
                BinaryPrimitives.WriteUInt16BigEndian(bytes, unchecked((ushort)value));
                stream.Write(bytes);
            }
            return this;
        }

        public Writer Int(params int[] values)
        {
            Span<byte> bytes = stackalloc byte[4];
            foreach (var value in values)
            {
                BinaryPrimitives.WriteInt32BigEndian(bytes, value);
                stream.Write(bytes);
            }
            return this;
        }

        public Writer Zeros(int count) => Bytes(new byte[count]);

        public Writer Bytes(byte[] bytes)
        {
            stream.Write(bytes);
            return this;
        }

        public byte[] ToArray() => stream.ToArray();
    }
}
