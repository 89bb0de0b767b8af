using Brindle;
using CommunityToolkit.Mvvm.Input;

namespace Nightlore;

/// <summary>A row whose buttons run commands of the screen with its item.</summary>
public abstract class CommandListElement<T> : ListElementT<T> where T : class
{
    protected void Run<A>(PropertyBindingReference<IRelayCommand<A>> reference, A argument)
    {
        if (Item is not null && reference.GetValueNoBinding(this) is { } command && command.CanExecute(argument))
            command.Execute(argument);
    }
}
