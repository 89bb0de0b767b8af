using Nightlore.Engine;
using Nightlore.Studio;
using NVorbis;
using Xunit;

namespace Nightlore.Tests;

public sealed class MusicTests
{
    private static readonly string content = Path.Combine(Root(), "content");

    [Fact]
    public void Everything_written_is_loud_enough_never_clips_and_joins_without_a_click()
    {
        var folder = Directory.CreateTempSubdirectory("nightlore-music").FullName;
        try
        {
            var works = new MusicMaker().Works(content).ToArray();
            Parallel.ForEach(works, work => work.Make(Path.Combine(folder, work.File)));

            var mistakes = new List<string>();
            foreach (var work in works)
            {
                var name = Path.GetFileNameWithoutExtension(work.File);
                var samples = Decode(Path.Combine(folder, work.File));
                var peak = samples.Max(Math.Abs);
                if (peak is < 0.02f or > 0.97f) mistakes.Add($"{name} has a peak of {peak:0.00}");

                var next = FollowerOf(name) is { } follower ? Decode(Path.Combine(folder, follower + ".ogg")) : new float[9600];
                var join = Roughness([.. samples[^9600..], .. next[..9600]], out var around);
                if (join > Math.Max(around * 1.5f, 0.01f)) mistakes.Add($"{name} clicks at its end: {join:0.000} where {around:0.000} is usual");
            }
            Assert.Empty(mistakes);
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }

        static string? FollowerOf(string name) => name switch
        {
            "bg_Victory" or "bg_Defeat" => "bg_Home",
            _ when name.EndsWith("_Intro") => name[..^6],
            _ when name.StartsWith("amb_") || name.StartsWith("bg_") => name,
            _ => null,
        };
    }

    [Fact]
    public void Pieces_that_are_written_side_by_side_are_the_same_as_alone()
    {
        var folder = Directory.CreateTempSubdirectory("nightlore-music").FullName;
        try
        {
            var sound = new Sound(Sound.Rate / 10);
            for (var i = 0; i < sound.Left.Length; i++)
                sound.Left[i] = sound.Right[i] = MathF.Sin(i * 0.05f) * 0.5f;
            string Write(int piece, string name)
            {
                var file = Path.Combine(folder, name);
                OggFile.Write(file, sound, loop: false, mono: false, quality: piece % 2 == 0 ? 0.3f : 0.5f);
                return Convert.ToHexString(File.ReadAllBytes(file));
            }

            string[] alone = [Write(0, "even"), Write(1, "odd")];
            Assert.All(ParallelEnumerable.Range(0, 64).Select(x => (Piece: x, Written: Write(x, $"{x}"))).ToArray(),
                x => Assert.True(x.Written == alone[x.Piece % 2]));
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    [Fact]
    public void Music_is_decoded_while_it_is_heard_wherever_one_listens_and_again_when_nobody_has_for_long()
    {
        var folder = Directory.CreateTempSubdirectory("nightlore-music").FullName;
        var file = Path.Combine(folder, "Sweep.ogg");
        try
        {
            var sound = new Sound(40 * Sound.Rate);
            for (var i = 0; i < sound.Left.Length; i++)
                (sound.Left[i], sound.Right[i]) = (MathF.Sin(i * i * 1e-7f) * 0.5f, MathF.Sin(i * 0.05f) * 0.5f);
            OggFile.Write(file, sound, loop: false, mono: false, quality: 0.3f);
            var expected = Decode(file);

            using var host = new Host();
            host.Part<AssetLibrary>().AddFolder(folder);
            var loaded = host.Part<AssetLibrary>().Load<AudioClip>("Sweep");
            while (!loaded.IsDone)
                host.Step(0);
            var clip = loaded.Result!;
            Assert.Equal(expected.Length / 2, clip.SampleCount);
            for (var time = 0; time < 2; time++)
            {
                Parallel.ForEach([8.5, 0, 39.9, 3, 27, 1.9, 16, 33, 12, 0, 22, 5, 30, 8.5, 19, 36, 25, 3, 10, 14, 39.9], second =>
                {
                    var first = (int)(second * Sound.Rate);
                    var heard = new float[Sound.Rate / 5];
                    clip.GetData(heard, first);
                    for (var i = 0; i < heard.Length; i++)
                        Assert.Equal(first * 2 + i < expected.Length ? expected[first * 2 + i] : 0, heard[i], 1e-4f);
                });
                for (var i = 0; i < 60; i++)
                    host.Step(1);
            }
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    [Theory]
    [InlineData("c4 d4 e4", "bar 1 is 3 beats long, not 4")]
    [InlineData("c4 d4 e4 f4 | g4:4", "has 2 bars where the chords have 1")]
    [InlineData("c4 h4 e4 f4", "'h4' is no tone")]
    public void A_wrong_line_names_its_piece_section_and_part(string line, string expected)
    {
        var piece = new Piece
        {
            Title = "Scales",
            Once = "first",
            Parts = { ["flute"] = new Part { Instrument = "flute" } },
            Sections = { ["first"] = new() { ["chords"] = "C", ["flute"] = line } },
        };
        var mistake = Assert.Throws<FormatException>(() => new Performance(piece, new Dictionary<string, Instrument> { ["flute"] = new Blown() }).Play());
        Assert.StartsWith("Scales, section first, flute: ", mistake.Message);
        Assert.Contains(expected, mistake.Message);
    }

    [Fact]
    public void Inner_voices_move_by_small_steps()
    {
        int[]? before = null;
        foreach (var name in "Fmaj9 Am7 Dm9 Bbmaj9 Gm9 C9 Fmaj9".Split(' '))
        {
            var voices = Chord.Read(name).Voicing(before, Pitch.Read("e3"), Pitch.Read("c5"), 4);
            Assert.True(before == null || voices.Zip(before, (to, from) => Math.Abs(to - from)).Max() <= 5, $"{name} leaps");
            before = voices;
        }
    }

    /// <summary>The sharpest bend in the middle of the samples, and the sharpest one elsewhere.</summary>
    private static float Roughness(float[] samples, out float around)
    {
        // Stereo samples alternate between left and right, so neighbours of one side are two apart.
        var middle = samples.Length / 2;
        var (join, other) = (0f, 0f);
        for (var i = 2; i < samples.Length - 2; i++)
        {
            var bend = Math.Abs(samples[i - 2] - (2 * samples[i]) + samples[i + 2]);
            if (Math.Abs(i - middle) <= 3) join = Math.Max(join, bend);
            else other = Math.Max(other, bend);
        }
        around = other;
        return join;
    }

    private static float[] Decode(string file)
    {
        using var reader = new VorbisReader(file);
        var samples = new float[reader.TotalSamples * reader.Channels];
        var read = 0;
        while (reader.ReadSamples(samples, read, samples.Length - read) is > 0 and var count) read += count;
        Assert.Equal(samples.Length, read);
        return samples;
    }

    private static string Root()
    {
        var folder = AppContext.BaseDirectory;
        while (!File.Exists(Path.Combine(folder, "Nightlore.slnx"))) folder = Path.GetDirectoryName(folder)!;
        return folder;
    }
}
