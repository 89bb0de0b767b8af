/*
 * Collects a battle's packets in memory, in the form that PacketDigest.Of takes.
 */
namespace Brindle.Battle;

/// <summary>Keeps every packet of a battle and never waits.</summary>
public sealed class BattleRecorder(bool withUpdates) : IBattleView
{
    /// <summary>
    /// Holds the packet objects themselves, so effects added to an attack after it was sent show up
    /// here too.
    /// </summary>
    public List<RemoteBattlePacket> Packets { get; } = [];

    public List<string> Errors { get; } = [];

    public Action<ClientBattlePacket>? SendUserInput { get; set; }

    public Action? NotifyReady { get; set; }

    public bool CanContinue => true;

    /// <summary>
    /// Without updates this counts as a stub, which gets no full updates.
    /// </summary>
    public bool IsStub => !withUpdates;

    public void AddPacket(RemoteBattlePacket packet) => Packets.Add(packet);

    public void AddPackets(List<RemoteBattlePacket> packets) => Packets.AddRange(packets);

    public void LogDebug(string message)
    {
    }

    public void LogError(string message) => Errors.Add(message);
}
