using Duskmere;

namespace Nightlore;

/// <summary>A companion on offer. Choosing one also chooses the house.</summary>
public sealed class InitialCharacterDetails : CarouselDetails
{
    private const string Card = "Prologue/Companion";

    /// <param name="name">The character's.</param>
    /// <param name="shortName">The key of the character's house, name and first words.</param>
    /// <param name="layeredModel">The address of the animated figure.</param>
    public InitialCharacterDetails(string name, string shortName, string layeredModel) =>
        (Name, Template, Short, LayeredModel) = (name, Card, shortName, layeredModel);

    public string Short { get; }
    public string LayeredModel { get; }
    public string House => Constants.MobShortNameToTeam[Short];
    public string NameKey => $"Char{Short}Name";
    public string HouseNameKey => House + "Name";
    public string ProfileKey => Name + "GachaTutorialProfile";

    public static string FigureOf(string name) => "FS" + name;

    public override CarouselDetails Refresh() => new InitialCharacterDetails(Name!, Short, LayeredModel);
}

[DefaultCarouselElement(typeof(InitialCharacterSelectionDetailsElement))]
public sealed class InitialCharacterSelectionCarouselProvider : CarouselProvider;

/// <summary>The card with a companion's name and profile.</summary>
public sealed class InitialCharacterSelectionDetailsElement : CarouselDetailsElement
{
    public InitialCharacterDetails? Person => Details as InitialCharacterDetails;

    protected override void OnDetailsChanged() => OnPropertyChanged(nameof(Person));
}
