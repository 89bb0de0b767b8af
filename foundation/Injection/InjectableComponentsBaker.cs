using Nightlore.Engine;

namespace Brindle;

/// <summary>Lists the objects of a large template that need injection, so that the injector needn't search the whole template.</summary>
public sealed class InjectableComponentsBaker : Component
{
    [Authored] private List<SceneObject> m_BakedInjectables = [];
    [Authored] private bool m_EnableUnorderedInjection;

    public List<SceneObject> BakedInjectables => m_BakedInjectables;
    public bool EnableUnorderedInjection => m_EnableUnorderedInjection;
}
