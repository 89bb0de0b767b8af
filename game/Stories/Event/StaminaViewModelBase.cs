using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>Shows the player's stamina, which grows between two answers of the server: the view asks for it in every frame.</summary>
public abstract partial class StaminaViewModelBase : VisualViewModelBase
{
    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(IsTired))]
    private long stamina;

    private readonly Refills refills;

    protected StaminaViewModelBase(Refills refills)
    {
        this.refills = refills;
        UpdateStamina();
    }

    public long MostStamina => Constants.MAX_STAMINA;
    public bool IsTired => Stamina < MostStamina;

    public void UpdateStamina() => Stamina = refills.Stamina;
}
