namespace Brindle.Battle;

/// <summary>
/// The channel between a battle and the view that shows it. The engine runs on the caller's thread, inside
/// <see cref="NotifyReady"/> and <see cref="SendUserInput"/>; call neither from within <see cref="AddPacket"/>.
/// </summary>
public interface IBattleView
{
    void AddPacket(RemoteBattlePacket packet);

    void AddPackets(List<RemoteBattlePacket> packets);

    /// <summary>Takes the player's decisions. Set by the engine when the battle starts.</summary>
    Action<ClientBattlePacket>? SendUserInput { get; set; }

    /// <summary>Wakes the engine after <see cref="CanContinue"/> was false. Set by the engine when the battle starts.</summary>
    Action? NotifyReady { get; set; }

    /// <summary>Whether the engine may run another step now.</summary>
    bool CanContinue { get; }

    /// <summary>True for a view that shows nothing and therefore gets no full updates.</summary>
    bool IsStub { get; }

    void LogDebug(string message);

    void LogError(string message);
}
