using System.Numerics;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The war's screen. It surrounds the map, which has a camera of its own below.</summary>
/// <remarks>User objects: a <see cref="WarArgs"/>; without one, the war of the player's own shard.</remarks>
public sealed class WarView : UICanvasComponentView<WarViewModel>
{
    private const float SecondsBeforeTitle = 1.5f;
    private const float SecondsOfTitle = 2;
    private const float SecondsPerLetter = 0.03f;

    /// <summary>The map's name, the day of the war and its end, shown once when the map has loaded.</summary>
    [Authored] private CanvasGroup title = null!;
    [Authored] private Drawable titleGround = null!;
    [Authored] private List<Label> titleLines = [];

    /// <summary>Phase, countdown and points, which appear after the title.</summary>
    [Authored] private List<Transform> heading = [];
    [Authored] private Label phase = null!;
    [Authored] private LocalizeTextEvent nextPhase = null!;
    [Authored] private CanvasGroup declaring = null!;
    [Authored] private WarFlags flags = null!;
    [Authored] private HelpButtonHandler help = null!;

    /// <summary>Covers the map while it loads.</summary>
    [Authored] private CanvasGroup waiting = null!;

    [Inject] private IPopupFactory popups = null!;
    [Inject] private AccountVariables variables = null!;

    private Tween? typing;

    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    /// <summary>True once the title has gone and all buttons work.</summary>
    public bool IsOpened { get; private set; }

    public static Task NavigateAsync(PopupNavigation navigation, WarArgs args) => navigation.NavigateAsync("War", [args]);

    public async Task OpenAsync()
    {
        waiting.BlocksRaycasts = false;
        _ = Tween.Alpha(waiting, 0, 0.35f).Then(() => waiting.SceneObject.SetActive(false));
        if (!ViewModel.IsClusterWar && !WarTutorialViewModel.IsKnownTo(variables))
            DoShowTutorial();
        try
        {
            await Wait.Seconds(SecondsBeforeTitle, DestroyToken);
            title.Alpha = 1;
            // A new map shows its title again, so the parts that had faded come back.
            foreach (var part in titleLines.Append(titleGround))
                part.Color = part.Color with { A = 1 };
            Grow(title.Transform, 0.4f);
            for (var line = 0; line < titleLines.Count; line++)
                Grow(titleLines[line].Transform, 0.5f + 0.1f * line);
            await ViewModel.ShowNewBracketAsync();
            await Wait.Seconds(SecondsOfTitle, DestroyToken);
            _ = Tween.Alpha(titleGround, 0, 0.7f);
            for (var line = 0; line < titleLines.Count; line++)
                _ = Tween.Alpha(titleLines[line], 0, 0.5f + 0.1f * line);
            ShowHeading();
            await Wait.Seconds(0.5, DestroyToken);
            ShowFlags();
            flags.Grow();
            _ = Tween.Alpha(declaring, 1, 0.5f);
            declaring.BlocksRaycasts = IsOpened = true;
            if (ViewModel.ClusterGuildBlocked)
                await ViewModel.WarnNewcomerAsync();
        }
        catch (OperationCanceledException)
        {
            // The player has left the screen.
        }
    }

    [Wired]
    public void DoOpenGuildChat() => ViewModel.OpenGuildChat();

    [Wired]
    public void DoShowTutorial() => popups.ShowPopupOnTopByAddressAsync(ViewModel.IsClusterWar ? "ClusterTutorial" : "WarTutorial").Forget();

    [Wired]
    public void DoShowRankings()
    {
        if (ViewModel.IsClusterWar)
            popups.ShowPopupOnTopAsync<ClusterWarRankingsView>(new WarArgs(ViewModel.Instance)).Forget();
        else
            popups.ShowPopupOnTopAsync<WarRankingsView>().Forget();
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        foreach (var part in heading)
            part.LocalScale = Vector3.Zero;
        ViewModel.PrepareForInitialization(this, GetUserObjectOrDefault<WarArgs>(userObjects, 0) ?? new(null));
        help.MessageName = ViewModel.IsClusterWar ? "UI/HTClusterRanking" : "UI/HTRanking";
        ViewModel.CurrentWarStateChangedCallback += ShowFlags;
        ViewModel.WarDetails.PropertyChanged += (_, e) =>
        {
            if (e.PropertyName != nameof(WarClientDetails.NextPhaseKey))
                return;
            ShowPhase();
            // A new day brings new declarations, so their flags appear again.
            if (IsOpened && ViewModel.WarDetails.State == WarPhase.DeclarePhase)
                flags.Grow();
        };
    }

    protected override void OnViewEnter(object?[]? userObjects) => ViewModel.InitializeAsync().Forget();

    protected override void OnViewExit() => ViewModel.Dispose();

    private static void Grow(Transform shown, float seconds)
    {
        shown.LocalScale = Vector3.Zero;
        Tween.Scale(shown, Vector3.One, seconds).Ease("OutBack");
    }

    private void ShowHeading()
    {
        for (var part = 0; part < heading.Count; part++)
            Grow(heading[part], 0.5f + 0.1f * part);
        ShowPhase();
    }

    private void ShowFlags() => flags.Show(ViewModel.Declarations, ViewModel.WarDetails.PlayerDeclaredIndicatorCounter, ViewModel.MaxDeclarations);

    /// <summary>Writes the phase's name letter by letter.</summary>
    private void ShowPhase()
    {
        var details = ViewModel.WarDetails;
        nextPhase.SceneObject.SetActive(details.CanShowNextPhase);
        if (details.CanShowNextPhase)
            nextPhase.SetTableAndEntryFromPath($"UI/{details.NextPhaseKey}");
        typing?.Cancel();
        phase.MaxVisibleCharacters = 0;
        TypeAsync().Forget();
    }

    private async Task TypeAsync()
    {
        // The label gets the new phase's text during this frame.
        await Wait.NextFrame();
        if (IsDestroyed)
            return;
        var letters = phase.Text.Length;
        typing = Tween.Value(phase.SceneObject, 0, letters, letters * SecondsPerLetter, x => phase.MaxVisibleCharacters = (int)x)
            .Then(() => phase.MaxVisibleCharacters = int.MaxValue);
    }
}

[DefaultListElement(typeof(WarChatFeedListElement))]
public sealed class WarChatFeedContentProvider : ListModelContentProvider<ChatMessageViewModel>;

/// <summary>A line of the house chat.</summary>
public sealed class WarChatFeedListElement : ListElementT<ChatMessageViewModel>
{
    [Inject] private ILocalization localization = null!;
    [Inject] private IPopupFactory popups = null!;

    [Wired]
    public void Open() => popups.FindTopPopup<WarView>()?.DoOpenGuildChat();

    /// <summary>Lines of the school are localized texts; those of players are shown as written.</summary>
    public string Line
    {
        get
        {
            if (Item?.Message is not { } message)
                return "";
            if (message.ChatBodyLocalizationKey is not null)
                return message.TextOfSchool(localization) ?? "";
            return $"{message.SourceName}: {(message.StickerID > 0 ? localization.GetLocalizedString("ChatPreviewMessageSticker", "UI") : Item.Body)}";
        }
    }

    protected override void HandleAfterItemChanged(ChatMessageViewModel? old, ChatMessageViewModel? value) => OnPropertyChanged(nameof(Line));
}
