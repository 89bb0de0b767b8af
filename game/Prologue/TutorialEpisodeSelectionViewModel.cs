using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The episodes of the first night. The way home opens when the last one was read or skipped; a short tutorial points at it.</summary>
public sealed partial class TutorialEpisodeSelectionViewModel(
    IPopupFactory popupFactory, EventsService eventsService, StoryPackages packages, StoryEventService stories, AccountVariables variables)
    : EpisodeSelectionViewModel(popupFactory, eventsService, packages)
{
    private const string EpisodeBeforeLast = "Pro4";
    private const string LastEpisode = "Pro5";
    private const string Farewell = "GoHomeTutorial";

    [ObservableProperty, NotifyPropertyChangedFor(nameof(IsNight))] private bool showCloseButton;

    /// <summary>The player has accounts on several servers, and can change to another one here.</summary>
    [ObservableProperty] private bool hasMultipleAccounts;

    private List<string>? templatesAhead;
    private bool isFarewell;

    public bool IsNight => !ShowCloseButton;

    protected override bool LeavesWhenRead => false;

    /// <param name="templates">The screens at home. They are loaded as soon as only the last episode is left.</param>
    public void Initialize(EventFamilyDetails? family, GridView? view, List<string> templates)
    {
        templatesAhead = templates;
        Initialize(family, view);
        CheckForMultipleAccountsAsync().Forget();
    }

    protected override void UpdateEvents(EventsServiceResponse state)
    {
        base.UpdateEvents(state);
        if (templatesAhead is { } home && IsWatched(EpisodeBeforeLast))
        {
            templatesAhead = null;
            foreach (var template in home)
                LoadAssetAsset<SceneObject>(template, null);
        }
        if (!isFarewell && IsWatched(LastEpisode))
            SayFarewellAsync().Forget();
    }

    private bool IsWatched(string episode) => EpisodesDetails.Find(x => x.Name == episode) is { IsWatched: true };

    private async Task CheckForMultipleAccountsAsync() => HasMultipleAccounts = await variables.GetSubAccountsAsync() is { Count: > 1 };

    /// <summary>Waits until the rewards of the last episode are closed.</summary>
    private async Task SayFarewellAsync()
    {
        isFarewell = true;
        await Wait.Until(() => IsOnTop || stories.IsOver);
        if (stories.IsOver)
            return;
        ShowCloseButton = true;
        await stories.StartStoryAsync(Farewell);
    }
}
