using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One person: story, voice, and how fond they are of the player.</summary>
public sealed partial class CharacterProfileViewModel(
    INetworkService networkService, CharacterService characterService, ChibiService chibiService,
    IModelContainerProviderEnumerable<Monster> people, IPopupFactory popupFactory,
    PopupNavigation navigation, PlayerProfile player, INLInventoryProvider inventory,
    IModelMultiContainerProvider catalogue, RelationshipService relationshipService, StoryChatService storyChatService)
    : MemberViewModel(relationshipService, catalogue, inventory), IFollowsOwned
{
    private static readonly ChibiVoiceTiming[] occasions =
    [
        ChibiVoiceTiming.Outing, ChibiVoiceTiming.TeamSet, ChibiVoiceTiming.CharaLvUp, ChibiVoiceTiming.Awaken,
        ChibiVoiceTiming.BattleVictory, ChibiVoiceTiming.LoginBonusGained,
    ];

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(CharacterNameKey), nameof(CharacterProfileKey), nameof(TitleKey))]
    [NotifyPropertyChangedFor(nameof(Card), nameof(IsMet))]
    [NotifyPropertyChangedFor(nameof(CharacterDormKey), nameof(CharacterAgeKey), nameof(CharacterBirthdayKey), nameof(CharacterBloodTypeKey))]
    [NotifyPropertyChangedFor(nameof(CharacterSkillsKey), nameof(CharacterHeightKey), nameof(CharacterWeightKey), nameof(CharacteFavoriteFoodKey))]
    private string? characterName;

    /// <summary>As the player has it, or as it would begin.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(FirstHabit), nameof(WornCard), nameof(HasWornCard))] private MonsterInstanceDetails? details;
    [ObservableProperty] private int currentAffinityLevel;
    [ObservableProperty] private float affinityProgress;

    /// <summary>Until the next level.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasNextAffinity))] private long affinityMissing;
    [ObservableProperty] private List<CharacterProfileRewardViewModel> rewards = [];
    [ObservableProperty] private List<CharacterProfileVoice> voices = [];
    [ObservableProperty] private bool hasClaimable;
    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(HasStories))]
    private List<CharacterProfileStoryViewModel> stories = [];
    private bool isClaiming;

    /// <summary>The card whose texts are shown. Of several cards of a person it is the one that the player has, else the first one.</summary>
    public Monster? Card { get; private set; }
    public bool IsMet { get; private set; }
    public PostCard? WornCard => IsMet ? Details?.Instance.PostCard?.PostCard : null;
    public bool HasWornCard => WornCard is not null;
    public bool HasNextAffinity => AffinityMissing > 0;
    public bool HasStories => Stories.Count > 0;
    public override string? Member => Card?.Name;
    public TrainingSkillDetailsModel? FirstHabit => Details?.PassiveSkills?.FirstOrDefault();
    public string CharacterNameKey => $"Char{CharacterName}Name";
    public string CharacterProfileKey => Card?.GachaIntroKey ?? "";
    public string TitleKey => Card?.TitleKey ?? "";
    public string CharacterDormKey => $"{CharacterName}Dorm";
    public string CharacterAgeKey => $"{CharacterName}Age";
    public string CharacterBirthdayKey => $"{CharacterName}Birthday";
    public string CharacterBloodTypeKey => $"{CharacterName}BloodType";
    public string CharacterSkillsKey => $"{CharacterName}Skills";
    public string CharacterHeightKey => $"{CharacterName}Height";
    public string CharacterWeightKey => $"{CharacterName}Weight";
    public string CharacteFavoriteFoodKey => $"{CharacterName}FavoriteFood";

    public void Initialize(string name)
    {
        var cards = people.AllModels().Where(x => x.Visible && x.CharacterName == name).ToList();
        Card = cards.Find(x => Inventory.TryGetMonster(x.Name, out _)) ?? cards.FirstOrDefault();
        ReadDetails();
        FollowRelationships();
        CharacterName = name;
        CurrentAffinityLevel = characterService.AffinityLevelForCharacter(name);
        AffinityMissing = characterService.AffinityUntilNextLevelForCharacter(name);
        AffinityProgress = characterService.AffinityProgressForCharacter(name);
        Rewards = [.. Enumerable.Range(1, CurrentAffinityLevel).Reverse().Select(level => new CharacterProfileRewardViewModel
        {
            Payout = new() { Tickets = new() { ["EggPurchaseTicket"] = 1 } },
            AffinityLevelRequired = level,
            IsClaimable = characterService.IsAffinityRewardClaimable(name, level),
        })];
        HasClaimable = characterService.IsAnyAffinityRewardClaimable(name);
        Stories = [.. storyChatService.GetChatsForCharacter(name).SelectMany(ReadChaptersOf).OrderByDescending(static x => x.ChapterData.RequiredAffinity)];
        Voices = [.. occasions.Select((x, i) => new CharacterProfileVoice($"{name}OutingLine{i + 1}", x))];
    }

    /// <summary>Needed because the player may come back from the character's training.</summary>
    public override void OnReturned()
    {
        base.OnReturned();
        ReadDetails();
    }

    /// <summary>Needed because the player can train this person while the page is open.</summary>
    public void OnOwnedChanged() => ReadDetails();

    [RelayCommand]
    private void Train()
    {
        if (IsMet)
            navigation.Navigate("Training", [player.Uid, Card!.Name]);
    }

    [RelayCommand]
    private void ShowWornCard()
    {
        if (WornCard is { } card)
            InfoPopups.ShowPostCard(card, popupFactory);
    }

    [RelayCommand]
    private void ShowSkills()
    {
        if (Details is { } shown)
            CharacterSkillsDetailsView.Show(popupFactory, shown);
    }

    [RelayCommand]
    public void PlayVoice(int row) =>
        chibiService.PlayRandomVoiceForTimingAsync(Card?.SystemVoiceName ?? CharacterName!, Voices[row].Timing, this, stopExistingVoices: true).Forget();

    /// <summary>Plays the chapter again; new answers replace the former ones.</summary>
    [RelayCommand]
    public async Task PlayStory(CharacterProfileStoryViewModel story)
    {
        if (await popupFactory.ShowPopupOnTopAsync<StoryChatOneShotView>(story.StoryName, story.Chapter) is { } view)
            await storyChatService.OverwriteChoicesForChat(story.StoryName, story.Chapter, await view.WaitForChoices());
    }

    /// <summary>One at a time, and only what is still to be had.</summary>
    [RelayCommand]
    public async Task ClaimReward(CharacterProfileRewardViewModel? reward)
    {
        if (reward is not { IsClaimable: true } || isClaiming)
            return;
        isClaiming = true;
        try
        {
            var response = await networkService.Do(new StoryChatRequest { Character = CharacterName, Reward = reward.AffinityLevelRequired })
                .FetchAsync<StoryChatResponse>();
            if (response is not { IsErroredOrMaintenance: false })
                return;
            if (response.Payout is { } payout)
                RewardsLootView.Show(popupFactory, payout);
            reward.IsClaimable = false;
            HasClaimable = characterService.IsAnyAffinityRewardClaimable(CharacterName!);
            Rewards = [.. Rewards];
        }
        finally
        {
            isClaiming = false;
        }
    }

    private void ReadDetails()
    {
        MonsterInstance? owned = null;
        IsMet = Card is not null && Inventory.TryGetMonster(Card.Name, out owned);
        Details = owned is null ? MonsterInstanceDetails.Get(Card, Catalogue, player.Rank) : new(player.Rank, owned, Catalogue, Catalogue.Buffs);
    }

    private IEnumerable<CharacterProfileStoryViewModel> ReadChaptersOf(StoryChatData chat) =>
        chat.Chapters!.Take(storyChatService.GetProgressForChat(chat.Name).Chapter).Select((x, i) => new CharacterProfileStoryViewModel(x, i, chat.Name));
}
