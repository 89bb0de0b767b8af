namespace Brindle;

/// <summary>Where a binding looks for its source. Kinds without a description find none.</summary>
public enum SourceType
{
    None = 0,

    /// <summary>Searches from the widget upwards and takes the first source.</summary>
    Local = 1,

    /// <summary>The nearest source above the widget's object.</summary>
    Parents = 2,
    Children = 3,

    /// <summary>A source on the topmost object.</summary>
    Root = 4,
    SourceObject = 5,
    Inject = 6,
}
