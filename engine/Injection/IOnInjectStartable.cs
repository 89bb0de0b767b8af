namespace Nightlore.Engine;

/// <summary>Called on a component when its dependencies are set, before it is created; on parents before their children.</summary>
public interface IOnInjectStartable
{
    void OnInjectStart();
}
