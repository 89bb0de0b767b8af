using CommunityToolkit.Mvvm.Input;
using Nightlore.Engine;

namespace Brindle;

/// <summary>A command whose argument is bound too, such as the item of the cell around the button.</summary>
public abstract class RelayCommandTEvent<T> : RelayCommandComponent<IRelayCommand<T>>
{
    [Authored] private PropertyBindingReference<T> m_Item = new("");

    /// <summary>The latest value of the argument.</summary>
    public T? Item { get; private set; }

    protected override bool CanExecuteNow => CanExecute();

    public bool CanExecute() => RelayCommand?.CanExecute(Item) ?? false;

    [Wired]
    public void Execute()
    {
        if (CanExecute())
            RelayCommand!.Execute(Item);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        m_Item.Bind(this, OnItemChanged);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        m_Item.Unbind(OnItemChanged);
    }

    private void OnItemChanged(T? item)
    {
        Item = item;
        TellCanExecute();
    }
}
