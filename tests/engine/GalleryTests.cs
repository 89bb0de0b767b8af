using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

public sealed class GalleryTests
{
    /// <summary>Every page opens, runs and closes without a message in the log. Its picture is saved in artifacts/pictures.</summary>
    [Fact]
    public void Every_page_opens_without_complaint()
    {
        using var first = new Host();
        foreach (var name in first.Part<GalleryPages>().Names)
        {
            using var scene = GalleryScene.Open(name);
            var complaints = new List<string>();
            scene.Host.LogSink = x => complaints.Add($"{name}: {x.Message} {x.Exception}");
            scene.Run(0.5);
            scene.SavePicture(name);
            Assert.Empty(complaints);
        }
    }

    [Fact]
    public void A_saved_file_shows_at_once_whatever_it_holds()
    {
        var folder = Directory.CreateTempSubdirectory("nightlore-saved-").FullName;
        var content = Path.Combine(folder, "content");
        Save("templates/Saved.xml", "<object><object name='first'/></object>");
        Save("strings/Saved_en.json", """{ "Word": "first" }""");
        Save("data/Saved.json", "first");
        SavePicture(1);
        using var host = new Host();
        ContentFolder.Use(host, content);
        ContentFolder.Use(host, ContentFolder.Find());
        using var scene = new GalleryScene(host);
        var pages = host.Part<GalleryPages>();
        var page = pages.Open("Canvas");
        pages.WatchFiles(content);
        Assert.Equal("first first first 1", Look());

        Save("templates/Saved.xml", "<object><object name='second'/></object>");
        Save("strings/Saved_en.json", """{ "Word": "second" }""");
        Save("data/Saved.json", "second");
        SavePicture(2);

        Assert.True(SpinWait.SpinUntil(() => Step() && page == null, TimeSpan.FromSeconds(20)));
        Assert.Equal(("Canvas", "second second second 2"), (pages.Current, Look()));
        Directory.Delete(folder, recursive: true);

        bool Step()
        {
            host.Step();
            return true;
        }

        string Look()
        {
            var assets = host.Part<AssetLibrary>();
            var (text, picture) = (assets.Load<TextAsset>("Saved.json"), assets.Load<Texture>("Dot"));
            while (!assets.IsIdle)
                Step();
            return $"{assets.Load<SceneObject>("Saved").Result!.Transform.Children[0].Name} {host.Part<StringTables>().Get("Saved", "Word")} {text.Result!.Text} {picture.Result!.Width}";
        }

        void Save(string name, string text)
        {
            var file = Path.Combine(content, name);
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.WriteAllText(file, text);
        }

        void SavePicture(int width)
        {
            using var picture = Texture.FromPixels(width, 1, new byte[width * 4]);
            picture.Save(Path.Combine(content, "Dot.png"));
        }
    }
}
