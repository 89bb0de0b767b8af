using System.Text.Json;
using Nightlore.Studio;
using SkiaSharp;
using Xunit;

namespace Nightlore.Tests;

public sealed class WorldTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("studio").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    private static string Content
    {
        get
        {
            var place = new DirectoryInfo(AppContext.BaseDirectory);
            while (!Directory.Exists(Path.Combine(place!.FullName, "content", "cast"))) place = place.Parent;
            return Path.Combine(place.FullName, "content");
        }
    }

    [Fact]
    public void Every_person_postcard_and_place_can_be_drawn()
    {
        IMaker[] makers = [new PeopleMaker(), new CreatureMaker(), new PostcardMaker(), new PlaceMaker(), new IconMaker()];
        var works = makers.SelectMany(m => m.Works(Content)).ToDictionary(w => w.File);

        // Small pictures are tested instead of the large ones, because the same code draws both.
        foreach (var (file, work) in works.Where(
            w => w.Key.StartsWith("Char") || w.Key.StartsWith("WPC") || w.Key.StartsWith("mon") || w.Key.StartsWith("DormBadge")))
        {
            work.Make(Path.Combine(folder, file));
            using var picture = SKBitmap.Decode(Path.Combine(folder, file));
            Assert.True(picture.GetPixel(picture.Width / 2, picture.Height / 2).Alpha > 200, $"{file} is empty in the middle");
            Assert.All(work.Parts, part => Assert.True(part.Value[0] + part.Value[2] <= picture.Width && part.Value[1] + part.Value[3] <= picture.Height,
                $"{file}[{part.Key}] lies outside"));
        }
        Assert.Contains("CharWesAcademy.png", works.Keys);
        Assert.Contains("Hero01.png", works.Keys);
    }

    [Fact]
    public void The_layers_of_an_actor_add_up_to_the_portrait()
    {
        var (who, house) = Cast.Load(Path.Combine(Content, "cast")).Find("CharFinAcademy");
        var file = Path.Combine(folder, "Actor.png");
        LayerSheet.Save(file, new Portrait(who, house));
        using var whole = Picture.Draw(Portrait.Width, Portrait.Height, canvas => new Portrait(who, house).Draw(new Ink(canvas)));
        using var sheet = SKImage.FromEncodedData(file);
        using var list = JsonDocument.Parse(File.ReadAllText(Path.ChangeExtension(file, ".json")));

        using var again = Picture.Draw(Portrait.Width, Portrait.Height, canvas =>
        {
            JsonElement[] layers = [.. list.RootElement.GetProperty("Layers").EnumerateArray()
                .Where(x => x.GetProperty("Choice").GetString() is null or "Neutral")
                .Where(x => x.GetProperty("Name").GetString() != "Blush")];
            using var within = new SKPaint { BlendMode = SKBlendMode.SrcATop };
            for (var i = 0; i < layers.Length; i++)
            {
                // An iris is seen only where the white of its eye is.
                var isInside = layers[i].GetProperty("Inside").GetBoolean();
                if (i + 1 < layers.Length && layers[i + 1].GetProperty("Inside").GetBoolean()) canvas.SaveLayer();
                var from = layers[i].GetProperty("From").Deserialize<int[]>()!;
                var to = layers[i].GetProperty("To").Deserialize<int[]>()!;
                canvas.DrawImage(sheet, SKRect.Create(from[0], from[1], from[2], from[3]), SKRect.Create(to[0], to[1], from[2], from[3]),
                    SKSamplingOptions.Default, isInside ? within : null);
                if (isInside) canvas.Restore();
            }
        });

        // The actor decides how red the cheeks are, so they aren't compared.
        var blush = list.RootElement.GetProperty("Layers").EnumerateArray().Single(x => x.GetProperty("Name").GetString() == "Blush");
        var (place, size) = (blush.GetProperty("To").Deserialize<int[]>()!, blush.GetProperty("From").Deserialize<int[]>()!);
        var cheeks = SKRect.Create(place[0], place[1], size[2], size[3]);

        using var a = SKBitmap.FromImage(whole);
        using var b = SKBitmap.FromImage(again);
        for (var y = 100; y < Portrait.Height; y += 37)
            for (var x = 100; x < Portrait.Width; x += 31)
            {
                if (cheeks.Contains(x, y)) continue;
                var (p, q) = (a.GetPixel(x, y), b.GetPixel(x, y));
                Assert.True(Math.Abs(Seen(p.Red, p) - Seen(q.Red, q)) + Math.Abs(Seen(p.Green, p) - Seen(q.Green, q)) + Math.Abs(p.Alpha - q.Alpha) < 12,
                    $"differs at {x}, {y}: {p} and {q}");
            }

        // The colour of an almost transparent pixel hardly counts.
        static int Seen(byte part, SKColor color) => part * color.Alpha / 255;
    }

    [Fact]
    public void Only_what_has_changed_is_made_again_and_what_nobody_wants_goes()
    {
        var maker = new Notes { Texts = { ["a.txt"] = "one", ["b.txt"] = "two" } };
        (int, int) Run(string? only = null) => new Workshop(folder, Path.Combine(folder, "out"), [maker]).Run(only);

        Assert.Equal((2, 2), Run());
        Assert.Equal((0, 2), Run());
        maker.Texts["b.txt"] = "three";
        Assert.Equal((1, 2), Run());
        File.Delete(Path.Combine(folder, "out", "a.txt"));
        Assert.Equal((1, 2), Run());
        Assert.Equal((1, 2), Run(only: "b"));

        maker.Texts.Remove("a.txt");
        maker.Kept = "a.txt";
        Assert.Equal((0, 1), Run());
        Assert.True(File.Exists(Path.Combine(folder, "out", "a.txt")));
        maker.Kept = null;
        Assert.Equal((0, 1), Run());
        Assert.False(File.Exists(Path.Combine(folder, "out", "a.txt")));
        Assert.Equal("three", File.ReadAllText(Path.Combine(folder, "out", "b.txt")));
    }

    [Fact]
    public void A_file_that_fails_is_named_and_made_the_next_time()
    {
        var maker = new Notes { Texts = { ["good.txt"] = "fine", ["bad.txt"] = "!", ["worse.txt"] = "!" } };
        var workshop = new Workshop(folder, Path.Combine(folder, "out"), [maker]);

        var told = Assert.Throws<InvalidOperationException>(() => workshop.Run()).Message.Split('\n');
        Assert.StartsWith("bad.txt", told[0]);
        Assert.StartsWith("worse.txt", told[1]);
        Assert.True(File.GetLastWriteTimeUtc(Path.Combine(folder, "out", "made.json")) < new DateTime(2000, 1, 1),
            "the next build has to see that files are missing");
        maker.Texts["bad.txt"] = maker.Texts["worse.txt"] = "better";
        workshop.Run();
        Assert.Equal("better", File.ReadAllText(Path.Combine(folder, "out", "bad.txt")));
    }

    [Fact]
    public void After_an_interruption_only_the_rest_and_what_is_empty_is_made()
    {
        const int All = 100;
        var (output, interrupted) = (Path.Combine(folder, "out"), Directory.CreateDirectory(Path.Combine(folder, "interrupted")).FullName);
        var made = 0;
        var maker = new Notes
        {
            Interrupt = () =>
            {
                File.Copy(Path.Combine(output, "made.log"), Path.Combine(interrupted, "made.log"));
                foreach (var line in File.ReadAllLines(Path.Combine(interrupted, "made.log")))
                {
                    File.Copy(Path.Combine(output, line.Split(' ')[0]), Path.Combine(interrupted, line.Split(' ')[0]));
                    made++;
                }
            },
        };
        for (var i = 1; i < All; i++) maker.Texts[$"{i}.txt"] = "fine";
        maker.Texts["last.txt"] = "interrupted";
        new Workshop(folder, output, [maker]).Run();

        maker.Texts["last.txt"] = "fine";
        Assert.InRange(made, All / 2, All - 1);
        File.WriteAllText(Path.Combine(interrupted, "1.txt"), "");
        Assert.Equal((All - made + 1, All), new Workshop(folder, interrupted, [maker]).Run());
        Assert.Equal((0, All), new Workshop(folder, interrupted, [maker]).Run());
    }

    [Fact]
    public void A_full_disk_ends_the_work_and_keeps_what_is_done()
    {
        var maker = new Notes { Texts = { ["a.txt"] = "fine", ["b.txt"] = "full" } };
        for (var i = 0; i < 1000; i++) maker.Texts[$"c{i}.txt"] = "full";
        var workshop = new Workshop(folder, Path.Combine(folder, "out"), [maker]);

        Assert.Contains("MB more", Assert.Throws<IOException>(() => workshop.Run()).Message);
        Assert.InRange(maker.Tried, 2, 500);
        foreach (var name in maker.Texts.Keys) maker.Texts[name] = "fine";
        Assert.Equal((1001, 1002), workshop.Run());
    }

    [Fact]
    public void The_room_that_a_full_disk_asks_for_is_that_of_the_world()
    {
        const int Block = 4096;
        var world = new DirectoryInfo(Path.Combine(Content, "..", "artifacts", "world"));
        Assert.InRange(world.EnumerateFiles().Sum(static x => (x.Length + Block - 1) / Block * Block) / 1_000_000,
            Workshop.WorldMegabytes - 80, Workshop.WorldMegabytes - 10);
    }

    [Fact]
    public void A_mistake_in_a_description_names_the_file_and_the_near_choices()
    {
        File.WriteAllText(Path.Combine(folder, "Odd.json"), """{ "name": "Odd", "people": [ { "name": "Ann", "hairs": "long" } ] }""");
        var unknown = Assert.Throws<InvalidDataException>(() => Cast.Load(folder));
        Assert.Contains("Odd.json", unknown.Message);
        Assert.Contains("hairs", unknown.Message);

        Assert.Contains("curly", Assert.Throws<ArgumentException>(() => HairStyles.Of("curls")).Message);
        Assert.Contains("Smile", Assert.Throws<ArgumentException>(() => Look.Of("Smiling")).Message);
    }

    private sealed class Notes : IMaker
    {
        public Dictionary<string, string> Texts { get; } = [];

        /// <summary>A file that is kept although it has no text.</summary>
        public string? Kept { get; set; }

        public bool Keeps(string file) => file == Kept;

        public int Tried;

        /// <summary>Called while the file with the text "interrupted" is made.</summary>
        public Action? Interrupt { get; set; }

        public IEnumerable<Work> Works(string content) => Texts.Select(t => new Work(t.Key, t.Value, path =>
        {
            Interlocked.Increment(ref Tried);
            if (t.Value == "full") throw new IOException("No space left on device", 28);
            if (t.Value == "interrupted") Interrupt!();
            if (t.Value == "!") throw new IOException("no ink");
            File.WriteAllText(path, t.Value);
        }));
    }
}
