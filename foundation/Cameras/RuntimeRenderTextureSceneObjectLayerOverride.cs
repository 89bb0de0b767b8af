using Nightlore.Engine;

namespace Brindle;

/// <summary>Lets an object, or all below it, keep its layer when the rest moves onto a stage.</summary>
public sealed class RuntimeRenderTextureSceneObjectLayerOverride : Component
{
    [Authored] private bool m_DontAutomaticallySetLayer;
    [Authored] private bool m_DontAutomaticallySetLayerRecursively;

    public bool DontAutomaticallySetLayer { get => m_DontAutomaticallySetLayer; set => m_DontAutomaticallySetLayer = value; }
    public bool DontAutomaticallySetLayerRecursively { get => m_DontAutomaticallySetLayerRecursively; set => m_DontAutomaticallySetLayerRecursively = value; }

    public void SetLayerOverride(int layer, bool forced)
    {
        if (forced || !m_DontAutomaticallySetLayer)
            SceneObject.Layer = layer;
    }
}
