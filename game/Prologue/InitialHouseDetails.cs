using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One of the houses that have sent somebody to the boat.</summary>
public sealed class InitialHouseDetails : CarouselDetails
{
    /// <param name="template">The banner, before which its people wait.</param>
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

/// <summary>Somebody who waits before a banner.</summary>
public sealed class InitialHouseCharacterButton
{
    [Authored] public SceneObject GO = null!;

    /// <summary>By whose name the world says whether they can come along.</summary>
    [Authored] public string Character = "";
}

/// <summary>The banner of a house, with those who wait there.</summary>
public sealed class InitialHouseDetailsElement : CarouselDetailsElement
{
    [Authored] private List<InitialHouseCharacterButton> buttonsWithDependencies = [];
    [Inject] private IMessenger messenger = null!;

    public InitialHouseDetails? House => Details as InitialHouseDetails;

    /// <param name="index">Of somebody, among those of the house who can come along.</param>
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

/// <summary>Somebody before a banner was pressed.</summary>
public sealed record HouseSelectionMessage(string House, int CharacterIndex);

/// <summary>A house in the strip below.</summary>
public sealed class InitialHouseBottomButtonElement : ListElementT<InitialHouseDetails>
{
    [Wired]
    public void OnClickedSelectionIcon()
    {
        if (ContentProvider is CarouselScrollableSelectionProvider strip && !Selected)
            strip.Carousel.GoToIndex(Index, immediate: false);
    }
}
