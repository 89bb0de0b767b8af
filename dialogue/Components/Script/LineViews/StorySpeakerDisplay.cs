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

    /// <summary>Shown in place of a face that nobody drew.</summary>
    [Authored] private SceneObject? noPicture;
    private AssetHandle<Sprite> face;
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

    protected override void OnDestroyed() => Host.Part<AssetLibrary>().Release(face);

    private void ShowFace(string? speaker)
    {
        if (picture is not { } image)
            return;
        Host.Part<AssetLibrary>().Release(face);
        face = speaker is null ? default : Host.Part<AssetLibrary>().Load<Sprite>($"Char{speaker}Academy[Square]");
        image.Sprite = null;
        image.SceneObject.SetActive(speaker is not null);
        noPicture?.SetActive(speaker is null);
        if (speaker is not null)
            ShowWhenLoadedAsync(image, face).Forget();
    }

    private async Task ShowWhenLoadedAsync(Image image, AssetHandle<Sprite> loading)
    {
        var sprite = await loading.WaitAsync();
        if (image != null && loading == face)
            image.Sprite = sprite;
    }

    private static string? ShortNameOf(string nameTag) =>
        nameTag is ['C', 'h', 'a', 'r', .. var name, 'N', 'a', 'm', 'e'] && Constants.MobShortNameToTeam.ContainsKey(name) ? name : null;
}
