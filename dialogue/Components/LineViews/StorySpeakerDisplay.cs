using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows whose line it is: in the colour of the speaker's house, with its name, and with a face where there is room for one.</summary>
public sealed class StorySpeakerDisplay : Component
{
    private const string Nobody = "moon300";

    /// <summary>White ones; they take the house's colour.</summary>
    [Authored] private List<Graphic> tinted = [];
    [Authored] private Brindle.LocalizeTextEvent? house;
    [Authored] private Image? picture;

    /// <summary>The picture's frame, for speakers who have one.</summary>
    [Authored] private SceneObject? face;
    private AssetHandle<Sprite> loaded;
    private string? shown;

    /// <param name="nameTag">The entry of the speaker's name, such as CharWesName.</param>
    public void Show(string? nameTag)
    {
        if (shown == (nameTag ?? ""))
            return;
        shown = nameTag ?? "";
        var speaker = ShortNameOf(shown);
        var team = speaker is null ? null : Constants.MobShortNameToTeam[speaker];
        var color = Host.Part<Theme>().ColorOf(team is null ? Nobody : $"of{team}");
        foreach (var graphic in tinted)
            graphic.Color = color;
        if (house is { } label)
        {
            label.SceneObject.SetActive(team is not null);
            if (team is not null)
                label.SetTableAndEntryFromPath($"UI/{team}Name");
        }
        ShowFace(speaker);
    }

    protected override void OnDestroyed() => Host.Part<AssetLibrary>().Release(loaded);

    private void ShowFace(string? speaker)
    {
        if (picture is not { } image)
            return;
        Host.Part<AssetLibrary>().Release(loaded);
        loaded = speaker is null ? default : Host.Part<AssetLibrary>().Load<Sprite>($"Char{speaker}Academy[Square]");
        image.SceneObject.SetActive(false);
        face?.SetActive(speaker is not null);
        if (speaker is not null)
            ShowWhenLoadedAsync(image, loaded).Forget();
    }

    private async Task ShowWhenLoadedAsync(Image image, AssetHandle<Sprite> loading)
    {
        var sprite = await loading.WaitAsync();
        if (image == null || loading != loaded || sprite is null)
            return;
        image.Sprite = sprite;
        image.SceneObject.SetActive(true);
    }

    private static string? ShortNameOf(string nameTag) =>
        nameTag is ['C', 'h', 'a', 'r', .. var name, 'N', 'a', 'm', 'e'] && Constants.MobShortNameToTeam.ContainsKey(name) ? name : null;
}
