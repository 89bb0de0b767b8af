namespace Brindle;

/// <summary>Decides whether a story may ask the player for a name, and returns the name that texts use.</summary>
public interface IPlayerNameInputHandler
{
    bool CanShowName();
    string GetPlayerFirstName();
}
