using Nightlore.Engine;

namespace Brindle;

/// <summary>Activates or deactivates an object, depending on a bound value.</summary>
public sealed class ActiveElementEvent : BoundWidget<bool>
{
    [Authored] private PropertyBindingReference<bool> m_ShowBinding = new();
    [Authored] private bool hideWhenTrue;
    [Authored] private SceneObject m_ContentToShowOrHide = null!;

    protected override PropertyBindingReference<bool> Reference => m_ShowBinding;

    public void Show(bool isShown)
    {
        if (m_ContentToShowOrHide != null)
            m_ContentToShowOrHide.SetActive(isShown);
    }

    protected override void OnValue(bool value)
    {
        if (IsRunning)
            Show(value != hideWhenTrue);
    }
}

public sealed class EnableOrDisableSceneObjects : BoundWidget<bool>
{
    [Authored] private PropertyBindingReference<bool> m_EnableBinding = new();
    [Authored] private bool hideWhenTrue;
    [Authored] private List<SceneObject> sceneObjects = [];

    protected override PropertyBindingReference<bool> Reference => m_EnableBinding;

    public void Show(bool isShown)
    {
        foreach (var item in sceneObjects)
        {
            if (item != null)
                item.SetActive(isShown);
        }
    }

    protected override void OnValue(bool value)
    {
        if (IsRunning)
            Show(value != hideWhenTrue);
    }
}

/// <summary>Shows the first elements of a row, such as stars. Their number is bound.</summary>
public sealed class ActivateChildElementsEvent : BoundWidget<int>
{
    [Authored] private PropertyBindingReference<int> m_AmountBinding = new();
    [Authored] private SceneObject?[] m_Elements = [];

    public SceneObject?[] Elements { get => m_Elements; set => m_Elements = value; }

    protected override PropertyBindingReference<int> Reference => m_AmountBinding;

    public void Activate(int amount)
    {
        for (var i = 0; i < m_Elements.Length; i++)
        {
            if (m_Elements[i] is { } element && element != null)
                element.SetActive(i < amount);
        }
    }

    protected override void OnValue(int value) => Activate(value);
}

/// <summary>Shows its content only while a property holds an object, or only while the property is null. Hidden content stays active.</summary>
public sealed class ShowOrHideCanvasGroupIfNullEvent : BoundWidget<object>
{
    [Authored] private PropertyBindingReference<object> m_ShowBinding = new();
    [Authored] private SceneObject m_ContentToShowOrHide = null!;
    [Authored] private bool m_ShowIfNull;

    protected override PropertyBindingReference<object> Reference => m_ShowBinding;

    public void Show(object? value)
    {
        if (m_ContentToShowOrHide != null)
            ContentLayoutUtility.SetActiveOnCanvasOrSceneObject(m_ContentToShowOrHide, value.IsNullEngineObj() == m_ShowIfNull);
    }

    protected override void OnCreated()
    {
        ContentLayoutUtility.ApplyCanvasOptimization(m_ContentToShowOrHide);
        base.OnCreated();
    }

    protected override void OnValue(object? value) => Show(value);
}
