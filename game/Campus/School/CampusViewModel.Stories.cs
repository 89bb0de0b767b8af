using System.Globalization;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Plays the stories that characters on the campus offer, and the chapters that open with the tower's floors.</summary>
public sealed partial class CampusViewModel
{
    private const int FirstGuildFloor = 8;
    private const int FirstSecondSeatFloor = 49;

    private readonly LatestTask tutorialCheck = new();
    private bool campusTutorialRunning;

    public bool IsCampusTutorialRunning => campusTutorialRunning || variables.IsBeingShownRound;

    private int ExtraTutorialStatus =>
        int.TryParse(variables.Get(ClientVariable.CampusExtraTutorialStatus, "0"), CultureInfo.InvariantCulture, out var status) ? status : 0;

    public bool DoneInitialTutorial() => variables.IsInitialTutorialDone;

    public bool DoneFlyingCatTutorial() => variables.TutorialStatus >= TutorialStatus.FlyingCatDone;

    public void UpdateConquestTower(EventsServiceResponse response)
    {
        var before = ChallengeFloor;
        if (response.ConquestFloor >= 1)
            ChallengeFloor = response.ConquestFloor;
        NextMaxClassLv = CampusUtils.GetBuildingLevelCap(ChallengeFloor);
        if (ChallengeFloor != before)
            ShowCampusTutorial();
    }

    public void ShowCampusTutorial() => ShowCampusTutorialAsync(tutorialCheck.Begin(Leaving)).Forget();

    /// <summary>Plays a conversation's story and then gives its present. Not while a chapter plays.</summary>
    public void OpenVisualNovel((string Character, int Index) conversation)
    {
        if (!IsCampusTutorialRunning)
            OpenVisualNovelAsync(conversation.Character, conversation.Index).Forget();
    }

    public async Task OpenVisualNovelAsync(string character, int index)
    {
        var story = $"{character}Hako{index + 1}";
        if (await stories.Build(story).KeepPlace(forgetsAtEnd: false).StartStoryAsync() is not { } presenter || !await presenter.WaitForExitAsync())
            return;
        var response = await network.Do(new CampusRequest { CharacterConversation = character }).FetchAsync<CampusResponse>();
        // Without an answer the conversation comes again, at its end.
        if (response is { IsErroredOrMaintenance: false } or { ExpectedErrorKey: not null })
            save.ForgetStoryPlace(story);
        if (response is { IsErroredOrMaintenance: false, ConversationPayout: { } payout })
            await RewardsLootView.ShowAsync(popups, payout);
    }

    /// <summary>The chapter for this floor, with the status to save at its end; null if the player has read or skipped it.</summary>
    public static (string Story, CampusExtraTutorialStatus Done)? ChapterFor(long floor, int status) => floor switch
    {
        >= FirstGuildFloor when status < (int)CampusExtraTutorialStatus.GuildDone => ("GuildTutorial", CampusExtraTutorialStatus.GuildDone),
        >= CampusUtils.FIRST_CAMP_FLOOR when status < (int)CampusExtraTutorialStatus.CampDone => ("CampTutorial", CampusExtraTutorialStatus.CampDone),
        >= Constants.ARENA_REQUIRED_FLOOR when status < (int)CampusExtraTutorialStatus.ArenaDone => ("ArenaTutorial", CampusExtraTutorialStatus.ArenaDone),
        >= FirstSecondSeatFloor when status < (int)CampusExtraTutorialStatus.SecondWorkerDone =>
            ("WorkerUnlockedTutorial", CampusExtraTutorialStatus.SecondWorkerDone),
        _ => null,
    };

    private async Task ShowCampusTutorialAsync(CancellationToken cancel)
    {
        var quiet = 0f;
        while (quiet < 0.5f)
        {
            await Wait.Frames(1);
            if (cancel.IsCancellationRequested)
                return;
            quiet = IsCurrentPopup && HasAnswer && !isTellingRank ? quiet + host.Time.Delta : 0;
        }
        if (IsCampusTutorialRunning || host.Part<StartDetour>() is not { WithoutTutorial: false, Open: null })
            return;
        if (ChapterFor(ChallengeFloor, ExtraTutorialStatus) is not { } chapter)
            return;
        var before = ExtraTutorialStatus;
        await PlayTutorial(chapter.Story, chapter.Done);
        // A chapter that failed to load is tried again on the next visit.
        if (ExtraTutorialStatus > before && !cancel.IsCancellationRequested)
            ShowCampusTutorial();
    }

    /// <summary>Plays a chapter. A skipped one counts as read.</summary>
    private async Task PlayTutorial(string chapter, CampusExtraTutorialStatus done)
    {
        campusTutorialRunning = true;
        try
        {
            if (await stories.StartStoryAsync(chapter) is not { } presenter)
                return;
            await presenter.WaitForExitAsync();
            if (presenter is NLTutorialPresenter { IsSkipped: true } && ExtraTutorialStatus < (int)done)
                await variables.SetAsync(ClientVariable.CampusExtraTutorialStatus, $"{(int)done}");
        }
        finally
        {
            campusTutorialRunning = false;
        }
    }
}
