using Nightlore.Engine;

namespace Brindle;

/// <summary>Shows or hides by opacity; what is hidden takes no touches unless told otherwise.</summary>
public sealed class ShowOrHideElementEvent : BoundWidget<bool>
{
    [Authored] private PropertyBindingReference<bool> m_ShowBinding = new();
    [Authored] private bool hideWhenTrue;
    [Authored] private float showAlpha = 1;
    [Authored] private float hideAlpha;
    [Authored] private bool preserveInteractibility;
    private bool blocksRaycasts = true;
    private bool interactable = true;
    private CanvasGroup? canvasGroup;

    protected override PropertyBindingReference<bool> Reference => m_ShowBinding;

    public void Show(bool isShown)
    {
        if (canvasGroup == null)
            return;
        canvasGroup.Alpha = isShown ? showAlpha : hideAlpha;
        if (!preserveInteractibility)
            (canvasGroup.BlocksRaycasts, canvasGroup.Interactable) = (isShown && blocksRaycasts, isShown && interactable);
    }

    protected override void OnCreated()
    {
        canvasGroup = GetComponent<CanvasGroup>();
        if (canvasGroup is not null)
            (blocksRaycasts, interactable) = (canvasGroup.BlocksRaycasts, canvasGroup.Interactable);
        base.OnCreated();
    }

    protected override void OnValue(bool value)
    {
        if (IsRunning)
            Show(value != hideWhenTrue);
    }
}

/// <summary>Activates an object while a property holds.</summary>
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

/// <summary>Shows the first n of a row, such as stars.</summary>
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

/// <summary>Shows something only while a property holds an object, or only while it holds none. The content stays alive.</summary>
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
