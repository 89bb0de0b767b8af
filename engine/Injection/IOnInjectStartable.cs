namespace Nightlore.Engine;

/// <summary>Told once its dependencies are in place, before it is created; parents before children.</summary>
public interface IOnInjectStartable
{
    void OnInjectStart();
}
