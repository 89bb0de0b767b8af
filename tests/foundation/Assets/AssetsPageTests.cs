/*
 * Opens the gallery's asset scene, searches one tab per case for a known asset and checks the
 * facts shown for it. Messages logged after the scene has opened are collected, and Dispose fails
 * the test if there were any.
 */
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Assets;

/// <summary>The gallery's page that shows all assets.</summary>
public sealed class AssetsPageTests : IDisposable
{
    private readonly GalleryScene scene;
    private readonly List<string> log = [];

    public AssetsPageTests()
    {
        TypeRegistry.Add(typeof(AssetsPage).Assembly);
        scene = GalleryScene.Open("Assets");
        scene.Host.LogSink = x => log.Add($"{x.Message} {x.Exception}");
    }

    public void Dispose()
    {
        // The scene closes before the check, so a message logged while closing fails the test too.
        scene.Dispose();
        Assert.Empty(log);
    }

    private void WaitFor(Func<bool> condition) => scene.Host.Until(condition, 0.001);

    [Theory]
    [InlineData("Pictures", "GemEmber", "256 x 256 pixels, PNG of ")]
    [InlineData("People", "CharWesAcademy", "layers, JSON of ")]
    [InlineData("Sounds", "se_Tap", "stereo, OGG of ")]
    [InlineData("Texts", "UI_ja", "characters, JSON of ")]
    public void Whatever_is_found_by_a_part_of_its_name_is_shown(string tab, string name, string facts)
    {
        scene.Click(tab);
        scene.Click("Search");
        scene.Type(name);
        scene.Host.Step();
        scene.Click("0 Item");
        // The choice may take several steps to appear, so the facts are read only once the stage
        // names the asset.
        WaitFor(() => scene.Text("Stage/Chosen").Contains(name));
        Assert.Contains(facts, scene.Text("Facts"));
        scene.Run(0.3);
        scene.SavePicture($"assets-{tab.ToLowerInvariant()}");
    }
}
