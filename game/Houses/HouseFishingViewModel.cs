using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Fishing, once a day. The character who fishes gains affinity.</summary>
public sealed partial class HouseFishingViewModel(
    PlayerProfile player, AccountVariables variables, HomeChoice homeChoice, HouseMembership house, HouseService houses,
    IPopupFactory popups, INLInventoryProvider inventory, IModelMultiContainerProvider catalogue, CharacterService characters,
    ChibiService voices, InputService input) : VisualViewModelBase
{
    private const string Block = "FishingBlock";

    /// <summary>They would give away the catch before the animation shows it.</summary>
    private const NotificationOverlayType LaterToasts = NotificationOverlayType.MissionClaimed | NotificationOverlayType.ServerNotification;
    private const int FishShown = 6;

    private readonly PlayerProfile player = player;
    private List<GuildFishClient>? fish;
    private List<GuildCatClient>? cats;
    private Task? saving;

    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanFish), nameof(Character))] private MonsterInstanceDetails? selectedCharacter;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanFish), nameof(ShowNextFishCountDown))] private long nextFish;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanFish), nameof(ShowNextFishCountDown), nameof(CanChoose), nameof(CanLeave))]
    private bool isDoingRequest;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(FishName), nameof(FishText), nameof(FishPicture), nameof(FishWeight), nameof(FishMedals),
        nameof(HasCaught), nameof(CanChoose), nameof(CanLeave))]
    private GuildFishClient? caughtFish;
    [ObservableProperty] private float affinityProgress;
    [ObservableProperty] private int affectionLevel;

    /// <summary>Cats that like the caught fish.</summary>
    [ObservableProperty] private List<IndexHouseCat> likedCats = [];

    /// <summary>Fish in the tank: the new catch first, then the rarest.</summary>
    [ObservableProperty] private List<GuildFishClientViewModel> tank = [];

    public string? Character => SelectedCharacter?.CharacterName;
    public bool CanFish => house.CanFish && !IsDoingRequest && SelectedCharacter is not null;
    public bool ShowNextFishCountDown => !house.CanFish && !IsDoingRequest;
    public bool CanChoose => !IsDoingRequest && !HasCaught;

    /// <summary>The screen stays open from the cast until the player has taken the fish.</summary>
    public bool CanLeave => !IsDoingRequest && !HasCaught;
    public bool HasCaught => CaughtFish is not null;
    public string FishName => CaughtFish?.Fish?.NameKey ?? "";
    public string FishText => CaughtFish?.Name + "Description";
    public string FishPicture => CaughtFish?.Fish?.ThumbnailAddress ?? "";
    public int FishWeight => CaughtFish?.Fish?.Weight ?? 0;
    public int FishMedals => CaughtFish?.Fish?.HouseMedals ?? 0;

    /// <summary>After a lost answer, a later one tells that the player has fished.</summary>
    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        viewMessenger.Register<HouseFishingViewModel, PlayerChangedMessage>(this, static (x, _) => x.NextFish = x.player.User?.NextFish ?? 0);
    }

    public void Initialize(List<GuildFishClient>? fishInTank, List<GuildCatClient>? visiting)
    {
        (fish, cats) = (fishInTank, visiting);
        NextFish = player.User?.NextFish ?? 0;
        SelectedCharacter = Angler.Find(variables, homeChoice, inventory) is { } angler ? new(player.Rank, angler, catalogue) : null;
    }

    /// <summary>The countdown has ended.</summary>
    public void Wake() => NextFish = 0;

    public void ShowCharacterSelect() => GenericCharacterSelectView.Show(popups, [.. Owned()], Choose, "HouseFishingCharacter");

    /// <param name="pullOut">Plays the catch; its task ends when the fish is out of the water.</param>
    public async Task DoFishingAsync(Func<Task> pullOut)
    {
        if (!CanFish)
            return;
        IsDoingRequest = true;
        try
        {
            using var held = viewMessenger.HoldBack(LaterToasts);
            if (await houses.CommandAsync(new() { FishCharacter = Character }) is not { FishCaught: { } caught })
                return;
            input.SetBlock(Block);
            await (saving ?? Task.CompletedTask);
            var fishClient = houses.Known([new GuildFishClient { Name = caught, CatchUTX = houses.Now }]).FirstOrDefault();
            voices.PlayRandomVoiceForTimingAsync(Character!, ChibiVoiceTiming.Fishing, this, stopExistingVoices: true).Forget();
            await pullOut();
            AffinityProgress = characters.AffinityProgressForCharacter(Character!);
            AffectionLevel = characters.AffinityLevelForCharacter(Character!);
            LikedCats = houses.LikedBy(fishClient?.Fish);
            Tank = TankWith(caught);
            CaughtFish = fishClient;
            viewMessenger.Send(new NotificationBubbleViewedMessage(NotificationFlags.CanFish));
        }
        finally
        {
            input.RemoveBlock(Block);
            NextFish = player.User?.NextFish ?? 0;
            IsDoingRequest = false;
        }
    }

    [RelayCommand]
    private Task ShowFish(int index) => popups.ShowPopupOnTopAsync<HouseFishProfileView>(Tank[index].Fish, Tank[index].Count);

    public async Task ShowFishProfileAsync()
    {
        if (CaughtFish is { Name: { } name } caught)
            await popups.ShowPopupOnTopAsync<HouseFishProfileView>(caught, HouseService.Count(fish, cats).GetValueOrDefault(name) + 1);
    }

    private List<GuildFishClientViewModel> TankWith(string caught)
    {
        var counts = HouseService.Count(fish, cats);
        counts[caught] = counts.GetValueOrDefault(caught) + 1;
        return [.. houses.Known([.. counts.Where(static x => x.Value > 0).Select(static x => new GuildFishClient { Name = x.Key })])
            .OrderByDescending(x => x.Name == caught).ThenByDescending(static x => x.Fish!.Rarity).Take(FishShown)
            .Select(x => new GuildFishClientViewModel(x, counts[x.Name!], CatBountied: false, CatHidden: false) { IsNew = x.Name == caught })];
    }

    private IEnumerable<MonsterInstanceDetails> Owned() => Angler.Candidates(inventory).Select(x => new MonsterInstanceDetails(player.Rank, x, catalogue));

    private void Choose(MonsterInstanceDetails chosen)
    {
        SelectedCharacter = chosen;
        saving = variables.SetAsync(ClientVariable.FishCharacter, chosen.ModelType, forceSaveLocal: true, ResponseHandling.None);
    }
}
