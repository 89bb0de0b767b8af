using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One screen or popup of the game: its route, its template and its classes.</summary>
public sealed class PopupAssetReferenceSetting : IPopupCreationSettings, IComparable<PopupAssetReferenceSetting>
{
    private Type? viewType;
    private Type? viewModelType;

    /// <summary>The route's name.</summary>
    public string Name { get; set; } = "";
    public AssetReference<SceneObject> AssetReference { get; init; } = new();
    public string Address { get; init; } = "";

    /// <summary>Whether the route may be opened again while its popup is on top.</summary>
    public bool AllowMultiple { get; init; }
    public string ViewTypeName { get; init; } = "";

    /// <summary>Empty where the view's class names its view model.</summary>
    public string ViewModelTypeName { get; init; } = "";
    public NavigationHistorySettings History { get; set; } = new();

    /// <summary>The file with this route.</summary>
    public string Origin { get; init; } = "";

    public Type? ViewType => viewType ??= TypeRegistry.Find(ViewTypeName, typeof(IVisualBase));

    public Type? ViewModelType => viewModelType ??= ViewModelTypeName.Length > 0
        ? TypeRegistry.Find(ViewModelTypeName, typeof(IVisualViewModel))
        : ViewType is { } view ? BindingUtility.FindViewModelType(view) : null;

    public int CompareTo(PopupAssetReferenceSetting? other) => string.Compare(Name, other?.Name, StringComparison.CurrentCulture);

    public override string ToString() => $"{Name}, {Address}";
}
