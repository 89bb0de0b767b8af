using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One of those who could come along, and so the house in which the player will live.</summary>
public sealed class InitialCharacterDetails : CarouselDetails
{
    private const string Card = "Prologue/Companion";

    /// <param name="name">The character's.</param>
    /// <param name="shortName">By which houses, names and first words are found.</param>
    /// <param name="layeredModel">The figure that moves.</param>
    public InitialCharacterDetails(string name, string shortName, string layeredModel) => (Name, Template, Short, LayeredModel) = (name, Card, shortName, layeredModel);

    public string Short { get; }
    public string LayeredModel { get; }
    public string House => Constants.MobShortNameToTeam[Short];
    public string NameKey => $"Char{Short}Name";
    public string HouseNameKey => House + "Name";
    public string ProfileKey => Name + "GachaTutorialProfile";
    public string FigureAddress => FigureOf(Name!);

    public static string FigureOf(string name) => "FS" + name;

    public override CarouselDetails Refresh() => new InitialCharacterDetails(Name!, Short, LayeredModel);
}

[DefaultCarouselElement(typeof(InitialCharacterSelectionDetailsElement))]
public sealed class InitialCharacterSelectionCarouselProvider : CarouselProvider;

/// <summary>What is told of somebody while they are looked at.</summary>
public sealed class InitialCharacterSelectionDetailsElement : CarouselDetailsElement
{
    public InitialCharacterDetails? Person => Details as InitialCharacterDetails;

    protected override void OnDetailsChanged() => OnPropertyChanged(nameof(Person));
}
