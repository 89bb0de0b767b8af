namespace Brindle;

/// <summary>The registration of a screen or popup, from which a view was created.</summary>
public interface IPopupCreationSettings
{
    string Address { get; }
    string ViewTypeName { get; }
    string ViewModelTypeName { get; }
    Type? ViewType { get; }
    Type? ViewModelType { get; }
    NavigationHistorySettings History { get; set; }

    /// <summary>The route's name.</summary>
    string Name { get; set; }
}

public interface IPopupFactoryStackEntry
{
    /// <summary>Null while the template loads.</summary>
    IVisualCanvasBase? View { get; }
    IPopupCreationSettings Settings { get; }
}
