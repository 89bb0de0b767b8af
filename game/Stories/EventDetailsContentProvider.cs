/*
 * Fills a list with episodes and handles presses on them. Playing and unlocking both run through
 * OneAtATimeAsync, whose isBusy flag drops a press while another is being handled. Playing is left
 * to EventsService; unlocking checks the stones, asks the player and then sends the request. An
 * event is raised after either, so that the surrounding view can react.
 */
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A list of episodes, each in the cell that it names. A press plays one, or unlocks one of a past event for stones.</summary>
[DefaultListElement(typeof(EventDetailsElement))]
public sealed class EventDetailsContentProvider : MultiTemplateContentProvider<EventDetails>
{
    [Authored] private WiredEvent m_OnEventUnlocked = new();
    [Authored] private WiredEvent m_OnEventWatched = new();
    private EventsService eventsService = null!;
    private IPopupFactory popupFactory = null!;
    private INetworkService networkService = null!;
    private INLInventoryProvider inventory = null!;
    private bool isBusy;

    [Inject]
    public void Initalize(IPopupFactory popups, INetworkService network, EventsService events, INLInventoryProvider owned) =>
        (popupFactory, networkService, eventsService, inventory) = (popups, network, events, owned);

    public Task DoVisualNovelViewAsync(EventDetails episode) => OneAtATimeAsync(async () =>
    {
        await eventsService.ChooseEpisodeAsync(episode);
        m_OnEventWatched.Invoke();
    });

    [Wired]
    public void DoUnlockAll()
    {
        // Copies the list, which may be replaced while the player is being asked. An empty one
        // stops here, because the request needs a first episode.
        if (List is { Count: > 0 } episodes)
            DoUnlockEventAsync([.. episodes]).Forget();
    }

    /// <summary>Episodes that are open already aren't paid for.</summary>
    public Task DoUnlockEventAsync(List<EventDetails> episodes) => OneAtATimeAsync(async () =>
    {
        var closed = episodes.FindAll(static x => x.IsLocked);
        // With three episodes at 100 stones, one of them open, the price is 200.
        var price = closed.Sum(static x => x.StoneUnlockPrice);
        if (inventory.GetAmount(InventoryKeys.TotalStones) < price)
        {
            await popupFactory.ShowWarningPopupOnTopForKeyAsync("UI/StoryUnlockTooDear");
            return;
        }
        if (!await popupFactory.ShowConfirmationPopupOnTopForKeyAsync("UI/StoryUnlock", "UI/StoryUnlock",
            args: [closed.Count, price], kind: QuestionKind.Payment))
        {
            return;
        }
        // The request names one family, taken from the first episode, so the episodes must belong
        // together.
        var request = new EventsRequest { UnlockArchivedEventFamily = episodes[0].FamilyName, UnlockArchivedEvent = [.. episodes.Select(static x => x.Name)] };
        if (await networkService.Do(request).IgnoreCache(true).FetchAsync<EventsResponse>() is { IsErroredOrMaintenance: false })
            m_OnEventUnlocked.Invoke();
    });

    /// <summary>Each answer of the server has new objects.</summary>
    public override object? KeyAt(int row) => List?.ElementAtOrDefault(row)?.Name;

    /// <summary>
    /// Cells are matched by the name of their scene object; FindIndex gives -1 if none matches.
    /// </summary>
    protected override int GetPoolIndexForData(int row) => Templates.ToList().FindIndex(x => x.SceneObject.Name == List![row].Template);

    private async Task OneAtATimeAsync(Func<Task> work)
    {
        if (isBusy)
            return;
        isBusy = true;
        try
        {
            await work();
        }
        finally
        {
            // Cleared even when the work throws, or the list would ignore presses from then on.
            isBusy = false;
        }
    }
}
