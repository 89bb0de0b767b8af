using Nightlore.Engine;

namespace Nightlore;

/// <summary>Looks for something every few seconds while its screen is shown.</summary>
public abstract class RepeatedLook : Component
{
    private const float SecondsBetweenLooks = 5;

    private float elapsed;

    protected abstract void Look();

    protected override void OnUpdate()
    {
        elapsed += Host.Time.Delta;
        if (elapsed < SecondsBetweenLooks)
            return;
        elapsed = 0;
        Look();
    }
}
