using System.Buffers.Binary;
using System.IO.Compression;
using System.Runtime.InteropServices;
using System.Runtime.Intrinsics;
using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>
/// Reads a PNG picture some rows at a time. The graphics library reads all of it at once, which takes 18 MB for a background of which a quarter is kept.
/// Supports only the kind that the studio writes: four channels of eight bits, stored from top to bottom.
/// </summary>
internal sealed unsafe class PngReader : IDisposable
{
    private const int HeaderBytes = 33;
    private const ulong Signature = 0x89504E470D0A1A0A;
    private const uint EightBitRgba = 0x08060000;

    private readonly ZLibStream rows;
    private byte[] row;
    private byte[] previousRow;

    private PngReader(Stream file, SKSizeI size)
    {
        Size = size;
        rows = new(new ImageDataStream(file), CompressionMode.Decompress);
        (row, previousRow) = (new byte[size.Width * sizeof(uint)], new byte[size.Width * sizeof(uint)]);
    }

    public SKSizeI Size { get; }

    /// <returns>Null if the file is of another kind.</returns>
    public static PngReader? Open(string path)
    {
        var file = File.OpenRead(path);
        var head = new byte[HeaderBytes];
        if (file.ReadAtLeast(head, HeaderBytes, throwOnEndOfStream: false) < HeaderBytes || BinaryPrimitives.ReadUInt64BigEndian(head) != Signature
            || Number(24) != EightBitRgba || head[28] != 0)
        {
            file.Dispose();
            return null;
        }
        return new(file, new((int)Number(16), (int)Number(20)));

        uint Number(int at) => BinaryPrimitives.ReadUInt32BigEndian(head.AsSpan(at));
    }

    /// <summary>Reads the next rows, in the pixel format of the screen.</summary>
    /// <exception cref="FormatException">The picture is damaged.</exception>
    public void Read(uint* to, int count)
    {
        try
        {
            for (; count > 0; count--, to += Size.Width)
            {
                var filter = rows.ReadByte();
                rows.ReadExactly(row);
                Unfilter(filter);
                Premultiply(MemoryMarshal.Cast<byte, uint>(row), new(to, Size.Width));
                (row, previousRow) = (previousRow, row);
            }
        }
        catch (Exception e) when (e is InvalidDataException or EndOfStreamException)
        {
            throw new FormatException(Texture.Damaged, e);
        }
    }

    public void Dispose() => rows.Dispose();

    /// <summary>Restores the colours of a row, which is stored as differences from the pixels before or above.</summary>
    private void Unfilter(int filter)
    {
        const int pixel = sizeof(uint);
        switch (filter)
        {
            case 0:
                break;
            case 1:
                var pixels = MemoryMarshal.Cast<byte, uint>(row.AsSpan());
                var former = 0u;
                foreach (ref var next in pixels)
                    next = former = (former & 0x7F7F7F7F) + (next & 0x7F7F7F7F) ^ (former ^ next) & 0x80808080;
                break;
            case 2:
                for (var i = 0; i < row.Length; i++)
                    row[i] += previousRow[i];
                break;
            case 3:
                for (var i = 0; i < row.Length; i++)
                    row[i] += (byte)((i < pixel ? 0 : row[i - pixel]) + previousRow[i] >> 1);
                break;
            case 4:
                for (var i = 0; i < row.Length; i++)
                    row[i] += i < pixel ? previousRow[i] : Paeth(row[i - pixel], previousRow[i], previousRow[i - pixel]);
                break;
            default:
                throw new InvalidDataException($"No row begins with {filter}.");
        }

        static byte Paeth(int left, int up, int corner)
        {
            var (toLeft, toUp, toCorner) = (Math.Abs(up - corner), Math.Abs(left - corner), Math.Abs(left + up - 2 * corner));
            return (byte)(toLeft <= toUp && toLeft <= toCorner ? left : toUp <= toCorner ? up : corner);
        }
    }

    private static void Premultiply(ReadOnlySpan<uint> from, Span<uint> to)
    {
        // The order of the channels on this machine: red and blue may be swapped.
        var order = Vector128.Create((ushort)(SKImageInfo.PlatformColorRedShift / 8), 1, (ushort)(SKImageInfo.PlatformColorBlueShift / 8), 3, 0, 0, 0, 0);
        var half = Vector128.Create((ushort)128);
        for (var i = 0; i < from.Length; i++)
        {
            var color = from[i];
            var alpha = color >> 24;
            if (alpha == 0)
            {
                to[i] = 0;
                continue;
            }
            var parts = Vector128.Shuffle(Vector128.WidenLower(Vector128.CreateScalar(color).AsByte()), order);
            if (alpha < 255)
            {
                parts = parts * Vector128.Create((ushort)alpha).WithElement(3, (ushort)255) + half;
                parts = parts + (parts >>> 8) >>> 8;
            }
            to[i] = Vector128.Narrow(parts, parts).AsUInt32().ToScalar();
        }
    }

    /// <summary>The compressed data of the file, which is stored in several chunks with others between them.</summary>
    private sealed class ImageDataStream(Stream file) : Stream
    {
        private const uint ImageDataChunk = 0x49444154;
        private const int ChecksumBytes = 4;

        private int remaining = -ChecksumBytes;

        public override bool CanRead => true;
        public override bool CanSeek => false;
        public override bool CanWrite => false;
        public override long Length => throw new NotSupportedException();
        public override long Position { get => throw new NotSupportedException(); set => throw new NotSupportedException(); }

        public override int Read(byte[] buffer, int offset, int count) => Read(buffer.AsSpan(offset, count));

        public override int Read(Span<byte> buffer)
        {
            Span<byte> head = stackalloc byte[8];
            while (remaining <= 0)
            {
                // Each chunk begins with its length and its name, and ends with a checksum, which is skipped here.
                if (remaining == 0)
                    file.Seek(ChecksumBytes, SeekOrigin.Current);
                if (file.ReadAtLeast(head, head.Length, throwOnEndOfStream: false) < head.Length)
                    return 0;
                remaining = BinaryPrimitives.ReadInt32BigEndian(head);
                if (remaining < 0)
                    throw new InvalidDataException("A piece of the file is longer than any can be.");
                if (BinaryPrimitives.ReadUInt32BigEndian(head[4..]) == ImageDataChunk)
                    continue;
                file.Seek((long)remaining, SeekOrigin.Current);
                remaining = 0;
            }
            var read = file.Read(buffer[..Math.Min(buffer.Length, remaining)]);
            remaining -= read;
            return read;
        }

        public override void Flush() { }
        public override long Seek(long offset, SeekOrigin origin) => throw new NotSupportedException();
        public override void SetLength(long value) => throw new NotSupportedException();
        public override void Write(byte[] buffer, int offset, int count) => throw new NotSupportedException();

        protected override void Dispose(bool disposing)
        {
            file.Dispose();
            base.Dispose(disposing);
        }
    }
}
