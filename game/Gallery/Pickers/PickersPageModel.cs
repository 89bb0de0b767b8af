/*
 * Opens each picker from a button and keeps the name key of whatever was picked in Chosen, for the
 * page to show. The choice arrives through a callback, so the commands return at once and Chosen
 * keeps its old value until something is picked.
 */
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;

namespace Nightlore;

public sealed partial class PickersPageModel(IPopupFactory popupFactory, IModelMultiContainerProvider catalogue) : VisualViewModelBase
{
    /// <summary>The key of a name, or a name.</summary>
    [ObservableProperty] private string chosen = "";

    /// <summary>
    /// Shared by all commands, but its lists are built anew per call, so one picker's changes don't
    /// reach the next.
    /// </summary>
    private readonly PickerSamples samples = new(catalogue);

    [RelayCommand]
    private void PickCharacter() =>
        GenericCharacterSelectView.Show(popupFactory, samples.Characters(64), x => Chosen = x.NameKey, "TrainingCharacterSelectTitle");

    /// <summary>
    /// Uses 500 entries to try a long list; people repeat in it, and no title key is given.
    /// </summary>
    [RelayCommand]
    private void PickFromMany() => GenericCharacterSelectView.Show(popupFactory, samples.Characters(500), x => Chosen = x.NameKey);

    [RelayCommand]
    private void PickAccessory() => GenericAccessorySelectView.Show(popupFactory, samples.Accessories(), x => Chosen = x.NameKey);

    /// <summary>
    /// The cards and the picker must get the same owner, so it is made once here: the first sample
    /// character, at level 1 and not busy.
    /// </summary>
    [RelayCommand]
    private void PickPostCard()
    {
        var owner = samples.Characters(1)[0];
        GenericPostCardSelectView.Show(popupFactory, owner, samples.PostCards(owner), x => Chosen = x.NameKey);
    }

    [RelayCommand]
    private void PickSpirit() => GenericSpiritSelectView.Show(popupFactory, samples.Spirits(), x => Chosen = x.NameKey);

    /// <summary>
    /// The callback's second value is ignored, as only the name is shown.
    /// </summary>
    [RelayCommand]
    private void PickGem() => GenericGemsSelectView.Show(popupFactory, samples.Gems(), 0, (x, _) => Chosen = x.NameKey, samples.WornFamilies());

    [RelayCommand]
    private void PickFromSnapshot() => GenericCharacterThumbnailSelectView.Show(popupFactory, samples.Snapshot(), x => Chosen = x.NameKey);
}
