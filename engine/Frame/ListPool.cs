namespace Nightlore.Engine;

/// <summary>Lists for a short use on the game's thread. Return each after use.</summary>
public sealed class ListPool
{
    private readonly Dictionary<Type, Stack<object>> free = [];

    public List<T> Take<T>() => free.TryGetValue(typeof(T), out var lists) && lists.TryPop(out var list) ? (List<T>)list : [];

    public void Give<T>(List<T> list)
    {
        list.Clear();
        if (!free.TryGetValue(typeof(T), out var lists))
            free.Add(typeof(T), lists = new());
        lists.Push(list);
    }
}
