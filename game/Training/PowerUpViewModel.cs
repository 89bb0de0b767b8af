using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class PowerUpViewModel(PlayerProfile player, IMessenger hub) : VisualViewModelBase, IRecipient<TotalPowerChangedMessage>
{
    /// <summary>Several answers in a row are one change.</summary>
    private const float SecondsOfDelay = 0.3f;

    [ObservableProperty] private string? animationName;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(ChibiName))] private MonsterInstanceDetails? details;
    [ObservableProperty] private bool hideChibi;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(ShowDelta))] private long delta;
    [ObservableProperty] private long totalPower = player.TotalPower;
    private bool isDelayed;

    public string? ChibiName => HideChibi ? null : Details?.ModelType;
    public bool ShowDelta => Delta > 0;

    public void Initialize(string? animation, MonsterInstanceDetails? character, long gain, bool withoutChibi)
    {
        (HideChibi, Details, Delta) = (withoutChibi, character, gain);
        if (!withoutChibi)
            AnimationName = animation;
    }

    public void Receive(TotalPowerChangedMessage message) => DelayedUpdateTotalPowerAsync().Forget();

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        hub.Register(this);
    }

    public override void OnViewModelDestroyed()
    {
        base.OnViewModelDestroyed();
        hub.UnregisterAll(this);
    }

    private async Task DelayedUpdateTotalPowerAsync()
    {
        if (isDelayed)
            return;
        isDelayed = true;
        await Wait.Seconds(SecondsOfDelay);
        (isDelayed, TotalPower) = (false, player.TotalPower);
    }
}
