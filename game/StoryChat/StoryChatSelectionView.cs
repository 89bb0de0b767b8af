using Nightlore.Engine;

namespace Nightlore;

/// <summary>One of the answers that the player can give.</summary>
public sealed class StoryChatSelectionView : Component, IKeyHandler
{
    [Authored] private SceneObject selectedObject = null!;
    [Authored] private CanvasGroup canvasGroup = null!;
    [Authored] private Label label = null!;

    /// <summary>Called for each key that would choose. True keeps it from choosing: a player who keeps pressing hasn't read the answer.</summary>
    public Func<bool>? NoteKey { get; set; }

    public string Text => label.Text;
    public bool IsOpen => canvasGroup.Interactable;

    public void Initialize(string text)
    {
        label.Text = text;
        canvasGroup.Interactable = true;
        selectedObject.SetActive(false);
    }

    /// <summary>Marks the chosen answer and disables all of them.</summary>
    public void SetSelected(bool isSelected)
    {
        canvasGroup.Interactable = false;
        selectedObject.SetActive(isSelected);
    }

    bool IKeyHandler.OnKey(KeyInput key) => key is { IsDown: true, Key: Key.Enter or Key.Space } && IsOpen && NoteKey?.Invoke() == true;
}
