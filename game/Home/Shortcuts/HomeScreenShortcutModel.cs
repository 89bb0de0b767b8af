using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A button of the strip at home: leads to a special, and has a red dot while something can be claimed there.</summary>
public sealed class HomeScreenShortcutModel
{
    public HomeScreenShortcutModel() { }

    public HomeScreenShortcutModel(IHomeShortcutSpecial special) =>
        (HomeShortcutSprite, NameKey, ShortcutPath, ShowNotification) = (special.HomeShortcutSprite, special.LocalizeNameButton,
            "Specials?" + special.Name, special.HasNotification);

    public string? HomeShortcutSprite { get; set; }
    public string? NameKey { get; set; }
    public string? ShortcutPath { get; set; }
    public bool ShowNotification { get; set; }
}

[DefaultListElement(typeof(HomeScreenShortcutViewModelElement))]
public sealed class HomeScreenShortcutModelViewModelContentProvider : ListModelContentProvider<HomeScreenShortcutModel>
{
    [Inject] private PopupNavigation navigation = null!;

    public void Navigate(HomeScreenShortcutModel? model)
    {
        if (model?.ShortcutPath is { } path)
            navigation.Navigate(path);
    }
}

public sealed class HomeScreenShortcutViewModelElement : ListElementT<HomeScreenShortcutModel>
{
    /// <summary>Names the button after its special, so that tutorials can point at it.</summary>
    protected override void HandleAfterItemChanged(HomeScreenShortcutModel? old, HomeScreenShortcutModel? item)
    {
        base.HandleAfterItemChanged(old, item);
        SceneObject.Name = item?.NameKey ?? "Deal";
    }

    [Wired]
    public void Navigate() => (ContentProvider as HomeScreenShortcutModelViewModelContentProvider)?.Navigate(Item);
}
