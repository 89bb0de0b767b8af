using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A button of the navigation bar: shown or hidden, chosen while its screen is on top, and only then not to be pressed.</summary>
public sealed class NavBarCanvasItem : Component, IVisualNavigationBarItem
{
    private const float SelectionSeconds = 0.3f;

    [Authored] private float AnimationSeconds = 0.125f;
    [Authored] private Drawable? m_Icon;
    [Authored] private Label? m_Text;
    [Authored] private Color baseColor = Color.White;
    [Authored] private Color selectedColor = Color.White;
    [Authored] private CanvasGroup? m_Selection;
    [Authored] private WiredEvent m_OnSelectEvent = new();

    private CanvasGroup? canvasGroup;
    private NavBarCanvasView parent = null!;
    private Tween? fade;
    private bool isSelected;
    private bool canNavigate;

    public bool Shown { get; private set; }

    public WiredEvent Selected => m_OnSelectEvent;

    private CanvasGroup Group => canvasGroup ??= SceneObject.GetOrAddComponent<CanvasGroup>();

    public void Initialize(NavBarCanvasView bar)
    {
        parent = bar;
        Shown = true;
        Group.Alpha = 1;
        if (m_Selection != null)
            m_Selection.Alpha = 0;
        SetColor(baseColor);
        UpdateInteraction();
    }

    public void Show(bool enable, bool instant)
    {
        if (enable == Shown)
            return;
        Shown = enable;
        fade?.Cancel();
        fade = null;
        var target = enable ? 1 : 0;
        if (instant)
        {
            Group.Alpha = target;
        }
        else
        {
            fade = Tween.Alpha(Group, target, AnimationSeconds * MathF.Abs(target - Group.Alpha));
            fade.OnComplete = () =>
            {
                fade = null;
                UpdateInteraction();
            };
        }
        UpdateInteraction();
    }

    /// <summary>The button's click.</summary>
    [Wired]
    public void DoSelect()
    {
        if (fade is null && Shown)
            parent.ItemRequestedSelect(this);
    }

    public void OnSelect() => m_OnSelectEvent.Invoke();

    public void SetCanNavigate(bool value)
    {
        canNavigate = value;
        UpdateInteraction();
    }

    public void SetIsSelected(bool value)
    {
        isSelected = value;
        SetColor(value ? selectedColor : baseColor);
        if (m_Selection != null)
        {
            Tween.CancelAll(m_Selection.SceneObject);
            Tween.Alpha(m_Selection, value ? 1 : 0, SelectionSeconds);
        }
        UpdateInteraction();
    }

    private void SetColor(Color color)
    {
        if (m_Icon != null)
            m_Icon.Color = color;
        if (m_Text != null)
            m_Text.Color = color;
    }

    private void UpdateInteraction()
    {
        Group.BlocksRaycasts = canNavigate && !isSelected && fade is null && Shown;
        if (Shown && !SceneObject.ActiveSelf)
            SceneObject.SetActive(true);
    }
}
