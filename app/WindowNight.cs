using Autofac;
using Brindle;
using Nightlore.Engine;

namespace Nightlore.App;

/// <summary>What a wide window shows beside the game: the place on show goes on there, in moonlight.</summary>
internal sealed class WindowNight(Host host)
{
    private const double SecondsBetweenLooks = 0.4;
    /// <summary>Where nothing else is known: on the way into the game.</summary>
    private const string FirstPlace = "harbour";

    private static readonly Color moonlight = Color.Parse("7C91A6");

    /// <summary>Screens that show no place, or small ones only, by the folder of their templates.</summary>
    private static readonly Dictionary<string, string> placesOfFeatures = new()
    {
        ["Shops"] = "canal", ["Bag"] = "canal", ["VIP"] = "canal",
        ["Stories"] = "library", ["Dialogue"] = "library", ["StoryChat"] = "library", ["MangaSequences"] = "lake", ["Missions"] = "library", ["Mail"] = "library",
        ["TeamManagement"] = "forest", ["Training"] = "forest", ["Characters"] = "forest", ["Equipment"] = "forest",
        ["Raids"] = "rooftops", ["Tower"] = "rooftops",
        ["Arena"] = "academy", ["Campus"] = "academy", ["Friends"] = "academy", ["Account"] = "academy", ["Specials"] = "academy",
    };

    /// <summary>Where fights take place, and what lies around.</summary>
    private static readonly Dictionary<string, string> battlefields = new()
    {
        ["battlestreet"] = "academy", ["battleharbour"] = "harbour", ["battleforest"] = "forest", ["battleroof"] = "rooftops", ["battlelibrary"] = "library", ["battlecellar"] = "cellardoor",
    };

    private readonly List<Image> pictures = [];
    private AssetHandle<Texture> around;
    private string place = "";

    public void Paint(Painter painter, Rect window, Rect screen)
    {
        if (around.Result is { IsValid: true } picture)
        {
            // As high as the screen shows it. What is wider than its picture goes on as in a mirror.
            var part = new Rect(0, picture.Height * 0.09f, picture.Width, picture.Height * 0.82f);
            var width = window.Height * part.Width / part.Height;
            var more = (int)MathF.Ceiling((window.Width / width - 1) / 2);
            for (var i = -more; i <= more; i++)
                painter.DrawTexture(picture, part, new((window.Width - width) / 2 + i * width, 0, width, window.Height), moonlight, i % 2 == 0 ? Mirror.None : Mirror.Horizontal);
        }
        var (shade, reach) = (new Color(0, 0, 0, 0.25f), window.Height * 0.04f);
        painter.FillRect(new(screen.X - reach, 0, reach, window.Height), Gradient.Horizontal(shade.WithAlpha(0), shade));
        painter.FillRect(new(screen.XMax, 0, reach, window.Height), Gradient.Horizontal(shade, shade.WithAlpha(0)));
    }

    /// <summary>Looks now and then where the player is. The first time it takes the place on show in any case; later, a window without room beside the screen isn't asked.</summary>
    /// <param name="opened">Until then, the title and the loading screen take the whole window.</param>
    public async Task FollowAsync(GameWindow window, Task opened)
    {
        await Task.WhenAny(opened);
        while (true)
        {
            if ((window.HasSurroundings || place.Length == 0) && FindPlace() is var now && now != place)
            {
                place = now;
                await ShowAsync(window, now);
            }
            await Wait.UnscaledSeconds(SecondsBetweenLooks, host.ExitToken);
        }
    }

    private async Task ShowAsync(GameWindow window, string name)
    {
        var assets = host.Part<AssetLibrary>();
        var wide = $"Wide_{name}";
        var next = assets.Load<Texture>(assets.FindLocations(wide, typeof(Texture)).Count > 0 ? wide : $"uibg_{name}");
        await next.WaitAsync();
        var former = around;
        around = next;
        window.RepaintSurroundings();
        if (former.IsValid)
            assets.Release(former);
    }

    private string FindPlace()
    {
        string? found = null;
        if (GameLifetimeScope.FindFast()?.Container is { } services)
            services.Resolve<PopupFactory>().FindTopEntry(x => (found = PlaceOf(x)) is not null);
        return found is null ? FirstPlace : battlefields.GetValueOrDefault(found, found);
    }

    /// <summary>Null for what lies above a screen without taking its place.</summary>
    private string? PlaceOf(IPopupFactoryStackEntry entry) => entry.View.Live() switch
    {
        null => null,
        BattleView battle => NameOf(battle.Stage?.Background is Component background ? background.SceneObject.Name : null),
        // It takes the whole window.
        StoryEventView => null,
        // A box stands in the place of the screen below, to which it leaves the bar, too.
        var box when box.SceneObject.GetComponent<NavigationBarAttachmentSettings>()?.HideNavBar == BooleanStack.Inherit => null,
        var view => FindPicture(view) ?? placesOfFeatures.GetValueOrDefault(entry.Settings.Address.Split('/')[0]),
    };

    private static string? NameOf(string? picture) => picture?.StartsWith("uibg_", StringComparison.Ordinal) == true ? picture["uibg_".Length..] : null;

    /// <summary>A place that fills the screen from side to side.</summary>
    private string? FindPicture(IVisualCanvasBase view)
    {
        pictures.Clear();
        view.SceneObject.GetComponentsInChildren(pictures);
        foreach (var picture in pictures)
        {
            if (picture.SceneObject.ActiveInHierarchy && picture.SceneObject.Rect.Rect.Width >= GameScreen.Width && NameOf(picture.Sprite?.Name) is { } name)
                return name;
        }
        return null;
    }
}
