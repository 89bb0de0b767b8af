using Brindle;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A member who sits by the fire.</summary>
public sealed record HouseGuest(string? Character, string? Uid);

public sealed class HouseView : UICanvasView<HouseViewModel>
{
    private const string Fishing = "HouseFishing";
    private const string Raid = nameof(Raid);
    private const float SecondsBetweenLooks = 30;

    /// <summary>Screens in which the fire isn't heard. It goes on below all others.</summary>
    private static readonly HashSet<string> placesAway = ["HouseDetails", Raid, "WarEntry", "War", Fishing];

    [Authored] private SceneObject inGuildParent = null!;
    [Authored] private SceneObject noGuildParent = null!;
    [Authored] private List<HouseCatSlot> rareCatSlots = [];
    [Authored] private List<HouseCatSlot> commonCatSlots = [];
    [Authored] private HouseFishTank fishTank = null!;
    [Authored] private TextField nameInput = null!;
    [Authored] private TextField searchInput = null!;
    [Authored] private AudioClip? aquariumSound;
    [Inject] private ILogger logger = null!;
    [Inject] private IAudioManager audioManager = null!;
    [Inject] private IPopupFactory popups = null!;
    private AudioUnit? crackle;
    private float sinceLook;
    private Task welcome = Task.CompletedTask;

    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    /// <summary>Id of the house shown; empty for the search, null before the screen is initialized.</summary>
    public string? Home { get; private set; }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        Home = ViewModel.MyHouse;
        inGuildParent.SetActive(ViewModel.IsInGuild);
        noGuildParent.SetActive(!ViewModel.IsInGuild);
        if (!ViewModel.IsInGuild)
        {
            ViewModel.GuildAutoSearch().Forget();
            return;
        }
        ViewModel.SceneChanged += ShowScene;
        welcome = ViewModel.InitializeAsync();
        welcome.Forget();
    }

    protected override void OnViewEnter(object?[]? userObjects)
    {
        // The sound belongs to this screen's scope and ends with it.
        if (ViewModel.IsInGuild && aquariumSound is not null)
            crackle = audioManager.PlayAudioUnit(aquariumSound, AudioChannelType.SFX,
                new() { LoopForever = true, fadePause = AudioManagerConstants.FadeDefaultTime }, GetComponent<AudioManagerScopeHandler>()!.CreateOrGetScope());
        GoOn(userObjects);
    }

    /// <summary>Called when a link leads here while the house is already open.</summary>
    protected override void OnViewReload(object?[]? userObjects) => GoOn(userObjects);

    private void GoOn(object?[]? userObjects)
    {
        // Whoever is sent here for a thing brings more than the wish.
        var wish = userObjects?.OfType<string>().FirstOrDefault();
        if (ViewModel.IsInGuild && wish is Fishing or Raid)
            GoOnAsync(wish == Fishing ? ViewModel.ShowFishingCommand : ViewModel.ShowRaidCommand).Forget();
        else if (wish == Fishing)
            ViewModel.MayFish();
        else if (wish == Raid)
            ViewModel.ReturnToRaidAsync().Forget();
    }

    /// <summary>Waits for the daily greeting before it opens fishing or the raid.</summary>
    private async Task GoOnAsync(IAsyncRelayCommand way)
    {
        await welcome;
        await Wait.Until(() => ReferenceEquals(popups.GetCurrentPopup(), this), DestroyToken);
        way.Execute(null);
    }

    /// <summary>Asks for fish, cats and dots again while the screen is open.</summary>
    protected override void OnUpdate()
    {
        base.OnUpdate();
        sinceLook += Host.Time.Delta;
        var isOnTop = ReferenceEquals(popups.GetCurrentPopup(), this);
        crackle?.SetPause(popups.FindTopEntry(static x => placesAway.Contains(x.Settings.Name)) is not null);
        if (sinceLook < SecondsBetweenLooks || !ViewModel.IsInGuild || !isOnTop)
            return;
        sinceLook = 0;
        ViewModel.FetchSceneAsync().Forget();
        ViewModel.FollowRaidTime();
    }

    [Wired]
    public async Task DoGuildSearch() => await ViewModel.SearchAsync(searchInput.Text);

    [Wired]
    public void SetName(string typed) => ViewModel.HasName = !string.IsNullOrWhiteSpace(typed);

    [Wired]
    public async Task DoCreateHouse() => await ViewModel.CreateHouseAsync(nameInput.Text);

    private void ShowScene()
    {
        fishTank.UpdateFish(ViewModel.Fishes, ViewModel.Cats);
        var places = rareCatSlots.Concat(commonCatSlots).ToHashSet();
        foreach (var cat in ViewModel.Cats ?? [])
        {
            var slots = cat.Cat!.Rarity >= HouseCat.RARE_CAT_RARITY ? rareCatSlots : commonCatSlots;
            if (cat.Slot < 0 || cat.Slot >= slots.Count)
            {
                logger.LogWarning(nameof(HouseView), $"{cat.Name} has no place {cat.Slot} to sit.");
                continue;
            }
            places.Remove(slots[cat.Slot]);
            slots[cat.Slot].UpdateToCat(cat, ViewModel.ClaimCatBountyAsync, ViewModel.IsBountyOpen(cat.Name!));
        }
        foreach (var empty in places)
            empty.UpdateToCat(null, null, bountyAvailable: false);
    }
}
