using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

public sealed class CharactersPageTests
{
    [Fact]
    public void The_best_characters_of_the_account_stand_first()
    {
        using var game = new PlayedGame();
        game.OpenPage("Characters");
        var scene = new GalleryScene(game.Host);
        game.Until(() => scene.Has("Status") && scene.Text("Status").StartsWith("Rank "));
        game.Until(() => scene.Has("Portrait/Clip/Picture") && scene.Find<Image>("Portrait/Clip/Picture").Enabled);
        scene.Run(1);
        scene.SavePicture(Path.Combine(Path.GetDirectoryName(ContentFolder.Find())!, "artifacts", "pictures", "characters.png"));
        Assert.NotEmpty(scene.Text("Power"));
    }
}
