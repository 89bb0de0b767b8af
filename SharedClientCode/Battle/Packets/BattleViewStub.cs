namespace Brindle.Battle;

/// <summary>Shows nothing and never waits: a battle with two computer sides runs to its end within one call.</summary>
public sealed class BattleViewStub : IBattleView
{
    public Action<ClientBattlePacket>? SendUserInput { get; set; }

    public Action? NotifyReady { get; set; }

    public bool CanContinue => true;

    public bool IsStub => true;

    public void AddPacket(RemoteBattlePacket packet)
    {
    }

    public void AddPackets(List<RemoteBattlePacket> packets)
    {
    }

    public void LogDebug(string message)
    {
    }

    public void LogError(string message)
    {
    }
}
