using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The person beside it is glad as long as something holds, and a light flashes up when it begins.</summary>
public sealed class GladWhile : BoundWidget<bool>
{
    [Authored] private PropertyBindingReference<bool> m_Binding = new();
    [Authored(Optional = true)] private ParticleSystem? flash;

    protected override PropertyBindingReference<bool> Reference => m_Binding;

    protected override void OnValue(bool isGlad)
    {
        GetComponent<ActorImage>()!.Look = isGlad ? "Laugh" : "Neutral";
        if (isGlad)
            flash?.Play();
    }
}
