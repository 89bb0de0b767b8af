using Duskmere;

namespace Nightlore;

/// <summary>The player's settings on this device. Volumes are shares of the whole slider.</summary>
public sealed record GameSettings
{
    /// <summary>The local time in seconds since 1970: what is hidden for today is hidden until the player's own midnight.</summary>
    public static long LocalSeconds => CommonUtils.UnixTimeSeconds(Clock.Current.GetLocalNow().DateTime);

    public float MasterVolume { get; set; } = 1;
    public float BgmVolume { get; set; } = 0.4f;
    public float SfxVolume { get; set; } = 0.55f;
    public float VoicesVolume { get; set; } = 1;

    /// <summary>This and the next ones: the local time, as seconds since 1970, until which the player wants to see no such question.</summary>
    public long HideBattleConfirmationUntilUTX { get; set; }
    public long HideBulkTransfernUntilUTX { get; set; }
    public long HideSummonUntilUTX { get; set; }
    public long HideSummonTicketsUntilUTX { get; set; }
    public long HidePotentialSClassUntilUTX { get; set; }
    public float BattleSpeed { get; set; } = 1;

    /// <summary>They belong to the account, while all others go with the device.</summary>
    public AdvancedSettings? AdvancedSettings { get; set; } = new();

    public void AskAgain() =>
        HideBattleConfirmationUntilUTX = HideBulkTransfernUntilUTX = HideSummonUntilUTX = HideSummonTicketsUntilUTX = HidePotentialSClassUntilUTX = 0;
}

public sealed class AdvancedSettings
{
    public bool ArenaPlatoonOverride { get; set; }
    public bool WarPlatoonOverride { get; set; }
}
