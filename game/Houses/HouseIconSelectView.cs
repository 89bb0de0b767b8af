using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class HouseIconViewModel(string icon) : ObservableObject
{
    [ObservableProperty] private bool isSelected;

    public string Icon { get; } = icon;
    public string IconAddress => ModelIconExtensions.GuildIconAddress(Icon);
}

/// <summary>The choice of the house's emblem.</summary>
public sealed partial class HouseIconSelectViewModel(HouseMembership house, HouseService houses, JsonInvalidationService files) : VisualViewModelBase
{
    [ObservableProperty] private string? selectedIcon;

    public ListModel<HouseIconViewModel> Icons { get; } = [];

    private string? CurrentIcon => house.Guild?.GetIcon();

    public void LoadIcons()
    {
        foreach (var icon in files.ClientConfig?.GuildIcons ?? [])
            Icons.Add(new(icon));
        Mark(CurrentIcon);
    }

    public void Choose(int index) => Mark(Icons[index].Icon);

    /// <returns>Whether the screen may close.</returns>
    public async Task<bool> SaveAsync() =>
        SelectedIcon == CurrentIcon || await houses.CommandAsync(new() { GuildUpdateSettings = new() { Icon = SelectedIcon } }) is not null;

    private void Mark(string? name)
    {
        SelectedIcon = name;
        foreach (var icon in Icons)
            icon.IsSelected = icon.Icon == name;
    }
}

public sealed class HouseIconSelectView : UICanvasComponentView<HouseIconSelectViewModel>, IHouseRoom
{
    [Inject] private IPopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.LoadIcons();

    [Wired]
    public void Choose(int index) => ViewModel.Choose(index);

    [Wired]
    public async Task DoSaveIcon()
    {
        if (await ViewModel.SaveAsync())
            await popups.CloseThisPopupAsync(this);
    }
}
