using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Leads a new player through the first night: a comic, the choice of a companion, two comics with that companion, and the first episode. Each
/// part is saved when it is done, so that the night goes on there after the game was closed. Then comes the list of episodes.
/// </summary>
public sealed class ProloguePopupsViewModel(
    StoryEventService stories, EventsService events, PlayerSave save, AccountVariables variables,
    HomeChoice homeChoice, IPopupFactory popups, IAudioManager audio,
    IModelMultiContainerProvider catalogue, JsonInvalidationService content, SDKService device, ILogger logger) : VisualViewModelBase
{
    private const string Season = "Pro";
    private const string FirstEpisode = "Pro1";
    private const string OpeningComic = "000Aban";
    /// <summary>Names of comics; both end with the companion's short name.</summary>
    private const string PartingComic = "001AbanPart";
    private const string GiftComic = "001Aban";

    /// <summary>Toasts that wait until the night is over: a tap on them would lead to screens that a new player doesn't know yet.</summary>
    private const NotificationOverlayType BlockedToasts =
        NotificationOverlayType.ChatMessage | NotificationOverlayType.StoryChatMessage
            | NotificationOverlayType.RaidInvite | NotificationOverlayType.MissionClaimed;

    private MainStoryEventFamilyDetails? prologue;

    /// <summary>Owns the sound of the comics and the first episode.</summary>
    public SceneObject? Owner { get; set; }

    /// <summary>Hides the loading screen. It may be called more than once.</summary>
    public Action? InitializationDone { get; set; }

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        events.AddListener(UpdateEvents);
        SendMessage(NotificationBlockMessage.Block(BlockedToasts));
    }

    public override void OnViewModelDestroyed()
    {
        SendMessage(NotificationBlockMessage.Unblock(BlockedToasts));
        base.OnViewModelDestroyed();
        events.RemoveListener(UpdateEvents);
    }

    /// <summary>Ends when the night is over and the player wants to go home, or when the game ends.</summary>
    public async Task ShowPopups()
    {
        if (variables.TutorialStatus < TutorialStatus.CharacterSelected && !await ChooseCompanionAsync())
            return;
        var isAcross = variables.TutorialStatus >= TutorialStatus.PrologueUnlocked;
        if (!isAcross && !await CrossTheLakeAsync())
            return;

        audio.PlayStartingBGM(playHeroSound: true);
        InitializationDone?.Invoke();
        if (await WaitForSeasonAsync() is { } season)
        {
            // An episode goes on when the game was closed during it, not when the player has just left it.
            if (isAcross && EpisodesOf(season).Find(static x => x is { IsBegun: true, IsWatched: false }) is { } begun)
                await events.DoVisualNovelViewAsync(begun);
            if (!stories.IsOver && await TutorialEpisodeSelectionView.ShowAsync(popups, season) is { } list)
                await list.WaitForExitAsync();
        }
    }

    /// <returns>False when the game ends or nothing was chosen.</returns>
    private async Task<bool> ChooseCompanionAsync()
    {
        await PlayComicAsync(OpeningComic, LoadCompany);
        if (stories.IsOver)
            return false;
        audio.PlayStartingBGM(playHeroSound: false);
        if (await popups.ShowPopupOnTopAsync<HouseSelectionView>() is not { } choice)
            return false;
        await choice.WaitForExitAsync();
        if (stories.IsOver || homeChoice.MenuCharacterMob is not { } companion)
            return false;

        device.LogAttributionEvent("af_aban03_charapick");
        LoadComic(PartingComic + companion.CharacterName);
        LoadComic(GiftComic + companion.CharacterName);
        await SummonCharacterPreviewView.ShowAndWaitForExitAsync(popups, MonsterInstanceDetails.Get(companion, catalogue, 0), isNew: true);
        if (await popups.ShowPopupOnTopAsync<SummonResultsView>(new SummonResponse { WonTypes = [companion.Name] }) is { } results)
            await results.WaitForExitAsync();
        return !stories.IsOver;
    }

    private async Task<bool> CrossTheLakeAsync()
    {
        var companion = homeChoice.MenuCharacterMob?.CharacterName;
        save.KeepCompanion(companion);
        if (await WaitForSeasonAsync() is not { } season)
            return false;
        // Between comics and episode, the title's music would begin for a moment each time.
        var way = audio.CreateScope(0, Owner);
        try
        {
            // It may have been read already, when the game was closed at its reward.
            if (!events.HasWatchedStory(FirstEpisode))
                await ReadOfTheWayAsync(companion, season);
        }
        finally
        {
            audio.ReleaseScope(way);
        }
        if (stories.IsOver)
            return false;
        // When this isn't saved, the comics come again at the next start.
        await variables.SetAsync(
            new Dictionary<ClientVariable, string> { [ClientVariable.TutorialStatus] = $"{(int)TutorialStatus.PrologueUnlocked}" },
            responseHandling: ResponseHandling.BlockInput | ResponseHandling.ShowError);
        return !stories.IsOver;
    }

    private async Task ReadOfTheWayAsync(string? companion, MainStoryEventFamilyDetails season)
    {
        if (save.FindStoryPlace(FirstEpisode) is null)
        {
            await PlayComicAsync(PartingComic + companion);
            await PlayComicAsync(GiftComic + companion);
            device.LogAttributionEvent("af_aban05_crossing");
        }
        else
        {
            InitializationDone?.Invoke();
        }
        if (!stories.IsOver && EpisodesOf(season).Find(static x => x.Name == FirstEpisode) is { } first)
            await events.DoVisualNovelViewAsync(first);
    }

    private static List<EventDetails> EpisodesOf(MainStoryEventFamilyDetails season) =>
        EventDetails.ToList(season, season.StoriesWatched, season.StoriesUnlocked);

    /// <summary>Loads banners and companions for the next screens while the player reads.</summary>
    private void LoadCompany()
    {
        foreach (var house in content.ClientConfig.IntroHouseChoices ?? [])
            LoadAssetAsset<SceneObject>(house + HouseSelectionView.TemplateNameSuffix, null);
        foreach (var person in content.ClientConfig.IntroSummonChoices ?? [])
        {
            LoadAssetAsset<SceneObject>(person.LayeredModel!, null);
            LoadAssetAsset<Sprite>(InitialCharacterDetails.FigureOf(person.Name!), null);
        }
    }

    private void LoadComic(string name) => LoadAddressAssetByLocaleAsync<SceneObject>(name, null).Forget();

    private async Task PlayComicAsync(string name, Action? meanwhile = null)
    {
        if (stories.IsOver)
            return;
        var comic = await stories.StartStoryAsync(name, StoryType.Manga);
        InitializationDone?.Invoke();
        meanwhile?.Invoke();
        if (comic is not null)
            await comic.WaitForExitAsync();
    }

    /// <returns>None when the game ends before the server has answered.</returns>
    private async Task<MainStoryEventFamilyDetails?> WaitForSeasonAsync()
    {
        if (prologue is null)
            logger.Log("Wait for prologue");
        await Wait.Until(() => prologue is not null || stories.IsOver);
        return stories.IsOver ? null : prologue;
    }

    private void UpdateEvents(EventsServiceResponse state)
    {
        if (state.Seasons is { } seasons)
            prologue = seasons.Find(static x => x.Name == Season) ?? prologue ?? throw new InvalidOperationException("Prologue not found");
    }
}
