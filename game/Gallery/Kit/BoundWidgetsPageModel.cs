/*
 * Supplies the bound widgets with values that change at each press. The constructor reads the
 * catalogue into lists once, then calls Next, which moves a single turn counter and derives all
 * the shown values from it, so the sequence is the same on every visit.
 */
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Duskmere;

namespace Nightlore;

public sealed partial class BoundWidgetsPageModel : VisualViewModelBase
{
    private readonly List<Monster> people;
    private readonly List<PostCard> postCards;
    private readonly List<Accessory> accessories;
    private readonly List<Spirit> spirits;
    private readonly ITimeService timeService;
    /// <summary>
    /// Starts at -1 because Next counts up first, which makes the constructor's call turn 0.
    /// </summary>
    private int turn = -1;

    /// <summary>
    /// Letter is computed from Person, so its change has to be announced here too.
    /// </summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(Letter))] private Monster? person;
    [ObservableProperty] private PostCard? postCard;
    [ObservableProperty] private Accessory? accessory;
    [ObservableProperty] private Spirit? spirit;
    [ObservableProperty] private int rank;
    [ObservableProperty] private int power;
    [ObservableProperty] private int lamps;
    [ObservableProperty] private long lightsOut;
    [ObservableProperty] private PackagePayout? payout;
    [ObservableProperty] private bool isLate;

    public BoundWidgetsPageModel(IModelMultiContainerProvider catalogue, ITimeService timeService)
    {
        this.timeService = timeService;
        people = [.. catalogue.GetAll<Monster>().Where(x => x.CharacterName is { Length: > 0 })];
        postCards = [.. catalogue.GetAll<PostCard>()];
        // Keeps the first accessory of each rarity, in order of rarity, so successive turns walk
        // through the rarities.
        accessories = [.. catalogue.GetAll<Accessory>().OrderBy(x => x.Rarity).DistinctBy(x => x.Rarity)];
        spirits = [.. catalogue.GetAll<Spirit>()];
        // Has to come last, since it reads all four lists and the time service.
        Next();
    }

    /// <summary>The letter shows random text; the person's name decides which.</summary>
    public string? Letter => Person?.Name;

    /// <summary>
    /// Each index wraps at the length of its list, and the steps of 5 and 7 keep neighbours from
    /// following each other: with 12 people, turns 0 to 3 show 0, 5, 10 and 3. An empty list would
    /// throw on the modulo. Rank runs from 1 to 5, and Lamps goes 10, 30, 50 and round again.
    /// </summary>
    [RelayCommand]
    private void Next()
    {
        turn++;
        Person = people[turn * 5 % people.Count];
        PostCard = postCards[turn * 7 % postCards.Count];
        Accessory = accessories[turn % accessories.Count];
        Spirit = spirits[turn * 5 % spirits.Count];
        (Rank, Power, Lamps) = (turn % 5 + 1, 1200 + turn * 35, 10 + turn % 3 * 20);
        // Switches between a distant and a very near end, so both kinds of countdown can be seen.
        LightsOut = timeService.NowUTX + (turn % 2 == 0 ? 93_784 : 5);
    }
}
