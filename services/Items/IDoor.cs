namespace Nightlore;

/// <summary>Guards a place until the player has come far enough. Lists of places show a lock there.</summary>
public interface IDoor
{
    bool IsClosed(string route);

    /// <summary>Tells the player what opens it.</summary>
    void Explain();
}
