using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A house on offer.</summary>
public sealed class InitialHouseDetails : CarouselDetails
{
    /// <param name="template">The address of its banner, with a button for each companion.</param>
    public InitialHouseDetails(string name, string template, ClientConfig clientConfig) => (Name, Template, ClientConfig) = (name, template, clientConfig);

    public ClientConfig ClientConfig { get; }
    public override string Icon => "DormBadge_" + Name;
    public string HouseNameKey => Name!;
    public string HouseImageAddress => "TutoChara_" + Name;
    public string ButtonFrameAddress => $"FrameStory{Name}01";

    public override CarouselDetails Refresh() => new InitialHouseDetails(Name!, Template!, ClientConfig);

    public bool IsCharacterAvailable(string name) => ClientConfig.IntroSummonChoices?.Exists(x => x.Name == name) == true;
}

[DefaultCarouselElement(typeof(InitialHouseDetailsElement))]
public sealed class InitialHouseCarouselProvider : CarouselProvider;

/// <summary>A companion in front of a banner.</summary>
public sealed class InitialHouseCharacterButton
{
    [Authored] public SceneObject GO = null!;

    /// <summary>The character's name; the button shows when the server's content offers this character.</summary>
    [Authored] public string Character = "";
}

/// <summary>The banner of a house, with its companions.</summary>
public sealed class InitialHouseDetailsElement : CarouselDetailsElement
{
    [Authored] private List<InitialHouseCharacterButton> buttonsWithDependencies = [];
    [Inject] private IMessenger messenger = null!;

    public InitialHouseDetails? House => Details as InitialHouseDetails;

    /// <param name="index">The companion's place among those of the house.</param>
    [Wired]
    public void DoCharacterSelect(int index)
    {
        if (House is { } house)
            messenger.Send(new HouseSelectionMessage(house.Name!, index));
    }

    protected override void OnDetailsChanged() => OnPropertyChanged(nameof(House));

    protected override void OnUpdated()
    {
        foreach (var person in buttonsWithDependencies)
            person.GO.SetActive(House?.IsCharacterAvailable(person.Character) == true);
    }
}

/// <summary>The player has pressed a companion in front of a banner.</summary>
public sealed record HouseSelectionMessage(string House, int CharacterIndex);

/// <summary>A house in the strip below the banners.</summary>
public sealed class InitialHouseBottomButtonElement : ListElementT<InitialHouseDetails>
{
    [Wired]
    public void OnClickedSelectionIcon()
    {
        if (ContentProvider is CarouselScrollableSelectionProvider strip && !Selected)
            strip.Carousel.GoToIndex(Index, immediate: false);
    }
}
