namespace Brindle;

/// <summary>Asked before the player chooses a name, and for the name when it is chosen.</summary>
public interface IPlayerNameInputHandler
{
    bool CanShowName();
    string GetPlayerFirstName();
}
