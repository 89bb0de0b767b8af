using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The war's screen: edges around the map, which a camera of its own shows below.</summary>
/// <remarks>User objects: a <see cref="WarArgs"/>; without one, the war of the player's own shard.</remarks>
public sealed class WarView : UICanvasComponentView<WarViewModel>
{
    private const float SecondsOfOpening = 2.6f;

    /// <summary>Which land this is, shown once when the map stands.</summary>
    [Authored] private CanvasGroup opening = null!;
    [Authored] private SceneObject waiting = null!;

    [Inject] private IPopupFactory popups = null!;
    [Inject] private PlayerDataService player = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    public static Task NavigateAsync(PopupNavigation navigation, WarArgs args) => navigation.NavigateAsync("War", [args]);

    public void ShowOpening()
    {
        waiting.SetActive(false);
        opening.Alpha = 1;
        Grow(opening.Transform, 0.4f);
        // One line after the other.
        for (var line = 0; line < opening.Transform.Children.Count; line++)
            Grow(opening.Transform.Children[line], 0.5f + 0.1f * line);
        Tween.Alpha(opening, 0, 0.6f).After(SecondsOfOpening);
        if (!ViewModel.IsClusterWar && !WarTutorialViewModel.IsKnownTo(player))
            DoShowHelp();
    }

    private static void Grow(Transform shown, float seconds)
    {
        shown.LocalScale = Vector3.Zero;
        Tween.Scale(shown, Vector3.One, seconds).Ease("OutBack");
    }

    [Wired]
    public void DoOpenGuildChat() => ViewModel.OpenGuildChat();

    [Wired]
    public void DoShowHelp() => popups.ShowPopupOnTopAsync<WarTutorialView>().Forget();

    [Wired]
    public void DoShowRankings()
    {
        if (ViewModel.IsClusterWar)
            popups.ShowPopupOnTopAsync<ClusterWarRankingsView>().Forget();
        else
            popups.ShowPopupOnTopAsync<WarRankingsView>().Forget();
    }

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.PrepareForInitialization(this, GetUserObjectOrDefault<WarArgs>(userObjects, 0) ?? new(null));

    protected override void OnViewEnter(object?[]? userObjects) => ViewModel.InitializeAsync().Forget();

    protected override void OnViewExit() => ViewModel.Dispose();
}

[DefaultListElement(typeof(WarStandingElement))]
public sealed class WarStandingContentProvider : ListModelContentProvider<WarStandingRow>;

public sealed class WarStandingElement : ListElementT<WarStandingRow>
{
    public string? IconAddress => Item is { Icon: { } icon } ? $"GuildIcon_{icon}" : null;

    protected override void HandleAfterItemChanged(WarStandingRow? old, WarStandingRow? value) => OnPropertyChanged(nameof(IconAddress));
}

[DefaultListElement(typeof(WarChatFeedListElement))]
public sealed class WarChatFeedContentProvider : ListModelContentProvider<ChatMessageViewModel>;

/// <summary>One line of what is said in the house.</summary>
public sealed class WarChatFeedListElement : ListElementT<ChatMessageViewModel>
{
    [Inject] private ILocalization localization = null!;

    /// <summary>What the school says is a text of the game, whatever players say is theirs.</summary>
    public string Line
    {
        get
        {
            if (Item?.Message is not { } message)
                return "";
            return message.ChatBodyLocalizationKey is null ? $"{message.SourceName}: {Item.Body}" : message.TextOfSchool(localization) ?? "";
        }
    }

    protected override void HandleAfterItemChanged(ChatMessageViewModel? old, ChatMessageViewModel? value) => OnPropertyChanged(nameof(Line));
}
