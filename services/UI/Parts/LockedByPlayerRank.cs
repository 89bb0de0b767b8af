using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Opens at a rank, also while the player looks on.</summary>
public sealed class LockedByPlayerRank : LockedComponent, IRecipient<PlayerChangedMessage>
{
    [Authored] private long rank;
    private IShellPlayer? player;
    private IMessenger? messenger;

    /// <summary>The rank that it takes.</summary>
    [Wired]
    public long Rank
    {
        get => rank;
        set
        {
            if (SetProperty(ref rank, value) && IsRunning)
                UpdateLock();
        }
    }

    [Inject]
    public void Constructor(IShellPlayer shellPlayer, IMessenger hub) => (player, messenger) = (shellPlayer, hub);

    public override bool IsLocked() => IsActiveAndEnabled && player is not null && player.Rank < rank;

    public void Receive(PlayerChangedMessage message)
    {
        if (IsRunning)
            UpdateLock();
    }

    protected override void OnAwake()
    {
        base.OnAwake();
        messenger?.RegisterAll(this);
    }

    protected override void OnBindingDestroyed()
    {
        messenger?.UnregisterAll(this);
        base.OnBindingDestroyed();
    }
}
