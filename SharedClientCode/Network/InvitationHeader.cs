namespace Duskmere;

/// <summary>What a game brings along that may make new accounts in a world of its own. Others on the machine can't know it.</summary>
public static class InvitationHeader
{
    public const string Name = "Invitation";
}
