using Brindle;
using CommunityToolkit.Mvvm.Input;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The list of a page's line-ups. It changes nothing itself: the screen's commands do.</summary>
[DefaultListElement(typeof(PlatoonsListElement))]
public sealed class PlatoonsContentProvider : ListContentProviderAsync<PlatoonLineupInstanceDetails>
{
    /// <summary>The marked place, numbered through the page.</summary>
    [Authored] private PropertyBindingReference<int> m_SelectedIndexBinding = new();
    [Authored] private PropertyBindingReference<IRelayCommand<int>> m_FillCommand = new();
    [Authored] private PropertyBindingReference<IRelayCommand<int>> m_ClearCommand = new();
    [Authored] private PropertyBindingReference<IRelayCommand<int>> m_LockCommand = new();
    [Authored] private PropertyBindingReference<IRelayCommand<int>> m_MovePlatoonDownCommand = new("MovePlatoonDownCommand");
    [Authored] private PropertyBindingReference<IRelayCommand<int>> m_MovePlatoonUpCommand = new("MovePlatoonUpCommand");
    [Authored] private PropertyBindingReference<IRelayCommand<int>> m_ShowTrainingReadOnlyCommand = new();

    /// <summary>Raised when another place is marked: for the row of the old one, then for that of the new one, with the place in the row.</summary>
    public event Action<PlatoonsListElement, int>? SelectedListElementCharacter;

    public PropertyBindingReference<int> SelectedIndexBinding => m_SelectedIndexBinding;
    public int SelectedIndex { get; private set; } = -1;

    public void Fill(int lineup) => Run(m_FillCommand, lineup);

    public void Clear(int lineup) => Run(m_ClearCommand, lineup);

    public void Lock(int lineup) => Run(m_LockCommand, lineup);

    public void MoveUp(int lineup) => Run(m_MovePlatoonUpCommand, lineup);

    public void MoveDown(int lineup) => Run(m_MovePlatoonDownCommand, lineup);

    public void ShowTrainingReadOnly(int lineup, int character) => Run(m_ShowTrainingReadOnlyCommand, PlatoonUtility.ToIndex(lineup, character));

    public bool CanFill(int lineup) => CanRun(m_FillCommand, lineup);

    public bool CanClear(int lineup) => CanRun(m_ClearCommand, lineup);

    public bool CanLock(int lineup) => CanRun(m_LockCommand, lineup);

    public bool CanMoveUp(int lineup) => List is not null && lineup != 0;

    public bool CanMoveDown(int lineup) => lineup + 1 < Count;

    public override RectTransform OnInsert(IContentLayout layout, int rowAt)
    {
        var row = base.OnInsert(layout, rowAt);
        foreach (var portrait in row.GetComponent<PlatoonsListElement>()?.PortraitContent ?? [])
            ContentLayoutUtility.ApplyCanvasOptimization(portrait.SceneObject);
        return row;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        m_SelectedIndexBinding.Bind(this, OnSelected);
    }

    protected override void OnDisabled()
    {
        m_SelectedIndexBinding.Unbind(OnSelected);
        base.OnDisabled();
    }

    private void Run(PropertyBindingReference<IRelayCommand<int>> command, int argument)
    {
        if (command.GetValueNoBinding(this) is { } found && found.CanExecute(argument))
            found.Execute(argument);
    }

    private bool CanRun(PropertyBindingReference<IRelayCommand<int>> command, int argument) => command.GetValueNoBinding(this)?.CanExecute(argument) ?? false;

    private void OnSelected(int index)
    {
        var before = SelectedIndex;
        SelectedIndex = index;
        if (ContentLayout is not { } layout)
            return;
        foreach (var changed in (int[])[before, index])
        {
            PlatoonUtility.FromIndex(changed, out var lineup, out var character);
            if (lineup < 0)
                continue;
            layout.MarkVisibleIndexForUpdate(lineup);
            if (layout.ElementAt(lineup)?.GetComponent<PlatoonsListElement>() is { } row)
                SelectedListElementCharacter?.Invoke(row, character);
        }
    }
}
