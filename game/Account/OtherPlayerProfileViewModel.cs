using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Duskmere;

namespace Nightlore;

/// <summary>Another player's profile: data, characters, and buttons such as "add friend" and "block".</summary>
public sealed partial class OtherPlayerProfileViewModel(
    FriendsService friends, INetworkService network, IModelContainerProvider<Monster> monsters, IPopupFactory popups, ShardService shards) : VisualViewModelBase
{
    private const string CharacterRoute = "TrainingReadOnly";

    private string id = "";

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(Rank), nameof(PlayerName), nameof(Message), nameof(HasMessage), nameof(ShardName), nameof(HasUser), nameof(IsGone),
        nameof(Portrait), nameof(PortraitBackground), nameof(HasFrame))]
    private UserDataIncidental? user;

    /// <summary>Whether the server has said who this is, or that it doesn't know.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(IsGone), nameof(CanWrite), nameof(CanAsk), nameof(CanBlockOrUnblock))] private bool isAnswered;

    [ObservableProperty] private long totalPower;
    [ObservableProperty] private string totalMobsText = "-";
    [ObservableProperty] private ListModel<ProfileCompanion> inFront = [];
    [ObservableProperty] private ListModel<ProfileCompanion> behind = [];
    [ObservableProperty, NotifyPropertyChangedFor(nameof(House), nameof(HasHouse), nameof(CanInspectHouse))] private GuildIncidental? guild;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanAsk))] private bool canDisplayAddFriend;
    [ObservableProperty] private bool canDisplayRemoveFriend;

    /// <summary>Null until the server has answered.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(BlockButtonText), nameof(CanWrite), nameof(CanAsk), nameof(CanBlockOrUnblock)),
        NotifyCanExecuteChangedFor(nameof(BlockCommand))]
    private bool? blocked;

    /// <summary>Players can't write to players whom they block.</summary>
    public bool CanWrite => Blocked != true && !IsGone;
    public bool CanAsk => CanDisplayAddFriend && CanWrite;

    /// <summary>Who was blocked and then erased their account can still be taken off the list.</summary>
    public bool CanBlockOrUnblock => !IsGone || Blocked == true;

    public bool HasUser => User is not null;

    /// <summary>The player has erased their account. They may still be among the contacts.</summary>
    public bool IsGone => IsAnswered && !HasUser;
    public string Uid => User?.Uid ?? id;
    public long Rank => Tables.HeroLevel(User?.Exp ?? 0);
    public string PlayerName => User?.CustomName ?? "";
    public string Message => User?.CustomMessage ?? "";
    public bool HasMessage => Message.Length > 0;
    public string ShardName => User is null ? "-" : shards.ShardName(User.Shard);
    public Monster? Portrait => User is null ? null : monsters.Get(User.Icon);
    public string? PortraitBackground => Portrait?.SpriteFullSizeRarityFrameAddress();
    public bool HasFrame => PortraitBackground is not null;
    public string? Gid => User?.Gid;
    public string House => Guild?.Name ?? "";
    public bool HasHouse => Guild is not null;

    /// <summary>Not when the profile was opened from the house's page: it would lead back there.</summary>
    public bool CanInspectHouse => HasHouse && popups.FindTopPopup<OtherPlayerHouseDetailsView>()?.ViewModel.Guild?.Gid != Gid
        && popups.FindTopPopup<HouseDetailsView>()?.ViewModel.Guild?.Gid != Gid;

    public string AskButtonText => friends.IsAsking(id) ? "UI/PersonAsked" : "UI/PersonAsk";
    public string BlockButtonText => Blocked == true ? "UI/ProfileUnblockButton" : "UI/ProfileBlockButton";

    public override void OnEntered()
    {
        base.OnEntered();
        friends.OnFriendsChanged += UpdateFriendStatus;
        friends.OnBlockedChanged += FollowBlocks;
    }

    public override void OnExited()
    {
        friends.OnFriendsChanged -= UpdateFriendStatus;
        friends.OnBlockedChanged -= FollowBlocks;
        base.OnExited();
    }

    public async Task InitializeAsync(string uid)
    {
        id = uid;
        await Task.WhenAll(FetchUserDataAsync(), FetchChatBlock(), FetchFriendStatus());
        await FetchHouseAsync();
    }

    private async Task FetchUserDataAsync()
    {
        var request = new UserDataRequest { IDs = [id], IncludeTotalPowers = true, IncludeMobPowers = true, IncludeOwnedCharactersCount = true };
        if (await network.Do(request).ResponseHandling(ResponseHandling.ShowError).FetchForPageAsync<UserDataResponse>() is not { } response)
            return;
        User = response.Incidentals.Users?.Find(x => x.Uid == id);
        TotalPower = response.TotalPowers?.GetValueOrDefault(id) ?? 0;
        if (response.OwnedCharactersCount?.GetValueOrDefault(id) is > 0 and var count)
            TotalMobsText = $"{count}";
        var company = (response.MobPowers?.GetValueOrDefault(id) ?? []).Select(x => (Model: monsters.Get(x.Key), Power: x.Value))
            .Where(static x => x.Model is not null)
            .Select(static x => new ProfileCompanion(x.Model!, x.Power));
        (InFront, Behind) = ProfileCompanion.Arrange(company);
        IsAnswered = true;
    }

    private async Task FetchChatBlock() => Blocked = await friends.IsBlockedAsync(id);

    private void FollowBlocks()
    {
        if (friends.Blocks is { } all)
            Blocked = all.Contains(id);
    }

    private async Task FetchFriendStatus()
    {
        await friends.FetchListIfNeededAsync();
        UpdateFriendStatus();
    }

    private async Task FetchHouseAsync()
    {
        if (Gid is not { Length: > 0 } house)
            return;
        var response = await network.Do(new GuildDataRequest { IDs = [house] }).ResponseHandling(ResponseHandling.ShowError)
            .FetchForPageAsync<GuildDataResponse>();
        Guild = response?.Incidentals.Guilds?.Find(x => x.Gid == house);
    }

    private void UpdateFriendStatus()
    {
        CanDisplayRemoveFriend = friends.IsFriend(id);
        CanDisplayAddFriend = !CanDisplayRemoveFriend;
        OnPropertyChanged(nameof(AskButtonText));
        AddFriendCommand.NotifyCanExecuteChanged();
    }

    [RelayCommand]
    private Task ShowInFront(int row) => ShowCharacterAsync(InFront[row].Model);

    [RelayCommand]
    private Task ShowBehind(int row) => ShowCharacterAsync(Behind[row].Model);

    /// <summary>Asks first: whoever has erased their account meanwhile has no characters either.</summary>
    private async Task ShowCharacterAsync(Monster character)
    {
        if (await network.Do(new UserDataRequest { IDs = [Uid] }).IgnoreCache(true).FetchGoodAsync<UserDataResponse>() is not { } response)
            return;
        if (response.Incidentals.Users?.Exists(x => x.Uid == Uid) == true)
            await popups.ShowPopupOnTopByAddressAsync(CharacterRoute, Uid, character.Name);
        else
            await popups.ShowWarningResponseErrorKeyAsync(new() { ExpectedErrorKey = APIExceptionConstants.PERSON_GONE });
    }

    private bool CanAddFriend() => !friends.IsAsking(id);

    [RelayCommand(CanExecute = nameof(CanAddFriend))]
    private async Task AddFriend()
    {
        await friends.AskFriendAsync(id);
        UpdateFriendStatus();
    }

    [RelayCommand]
    private async Task RemoveFriend()
    {
        if (!await popups.ShowConfirmationPopupOnTopForKeyAsync("ProfileRemoveFriendWarning", "PersonRemove", kind: QuestionKind.Payment))
            return;
        await friends.RemoveFriendAsync(id);
        UpdateFriendStatus();
    }

    private bool CanBlock() => Blocked is not null;

    [RelayCommand(CanExecute = nameof(CanBlock))]
    private async Task Block()
    {
        if (Blocked == true)
        {
            if (!await friends.UnblockUserAsync(id))
                return;
            Blocked = false;
            await popups.ShowWarningPopupOnTopForKeyAsync("FriendsUnblockSuccess", waitForClose: true);
            return;
        }

        // Without an answer no player is blocked, also when the question couldn't open.
        if (await popups.ShowPopupOnTopAsync<BlockOrReportUserConfirmationPopupView>(id) is not { } question || !await question.WaitForUserInputAsync())
            return;
        if (!await friends.BlockUserAsync(id))
            return;
        Blocked = true;
        UpdateFriendStatus();
        await popups.ShowWarningPopupOnTopForKeyAsync("FriendsBlockSuccess", waitForClose: true);
    }
}
