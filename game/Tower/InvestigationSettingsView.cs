using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A recipe that the floor can give, with the number that the player has.</summary>
public sealed partial class WantedRecipe(string name, long owned) : ObservableObject
{
    [ObservableProperty] private bool isWanted;

    public string Name => name;
    public string NameKey => name + "Name";
    public long Owned => owned;
}

/// <remarks>User object: the <see cref="InvestigateFloorDetails"/>.</remarks>
public sealed class InvestigationSettingsView : UICanvasComponentView<InvestigationSettingsViewModel>
{
    [Authored] private SliderWithButtons? slider;
    [Authored] private int maxSimultaneousInvestigations = 100;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(IPopupFactory popupFactory, InvestigateFloorDetails floor) =>
        popupFactory.ShowPopupOnTopAsync<InvestigationSettingsView>(floor).Forget();

    [Wired]
    public void DoStartInvestigation() => ViewModel.DoStartInvestigation();

    protected override void OnViewInitialize(object?[]? userObjects) =>
        ViewModel.Initialize(GetUserObjectOrDefault<InvestigateFloorDetails>(userObjects, 0), maxSimultaneousInvestigations, slider);
}

[DefaultListElement(typeof(WantedRecipeElement))]
public sealed class WantedRecipeContentProvider : ListModelContentProvider<WantedRecipe>;

public sealed class WantedRecipeElement : ListElementT<WantedRecipe>
{
    [Wired]
    public void Toggle()
    {
        if (Item is not null)
            Item.IsWanted = !Item.IsWanted;
    }
}
