using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

public sealed class GalleryTests
{
    /// <summary>Every page opens, runs and closes without a word in the log; its picture lies in artifacts/pictures.</summary>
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
            scene.SavePicture(Path.Combine(Path.GetDirectoryName(ContentFolder.Find())!, "artifacts", "pictures", $"{name}.png"));
            Assert.Empty(complaints);
        }
    }
}
