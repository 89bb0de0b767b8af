using System.Collections.ObjectModel;

namespace Brindle;

/// <summary>The observable list that view models offer to lists on the screen.</summary>
public class ListModel<T> : ObservableCollection<T>
{
    public ListModel() { }

    public ListModel(List<T> list) : base(list) { }

    /// <summary>Announces that an item has changed inside.</summary>
    public void UpdateIndex(int index) => this[index] = this[index];

    public override string ToString() => $"[{string.Join(", ", this)}]";
}
