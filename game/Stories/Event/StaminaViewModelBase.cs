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

    protected StaminaViewModelBase(PlayerDataService? playerData)
    {
        PlayerData = playerData;
        UpdateStamina();
    }

    public long MostStamina => Constants.MAX_STAMINA;
    public bool IsTired => Stamina < MostStamina;
    protected PlayerDataService? PlayerData { get; }

    public void UpdateStamina() => Stamina = PlayerData?.Stamina ?? 0;
}
