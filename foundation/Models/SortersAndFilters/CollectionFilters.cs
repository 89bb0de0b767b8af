namespace Brindle;

/// <summary>Decides whether an item is included. The result for the same item must always be the same.</summary>
public interface ICollectionFilter
{
    bool IsIncluded(object? value);
}

public interface ICollectionFilter<in T> : ICollectionFilter
{
    bool IsIncluded(T value);

    bool ICollectionFilter.IsIncluded(object? value) => IsIncluded((T)value!);
}

/// <summary>Includes the items that all of its filters include.</summary>
public sealed class MultiFilter<T>(params ICollectionFilter<T>[]? filter) : ICollectionFilter<T>
{
    private readonly List<ICollectionFilter<T>> filters = [.. filter ?? []];

    public void AddFilter(ICollectionFilter<T> added) => filters.Add(added);

    public bool IsIncluded(T v)
    {
        foreach (var one in filters)
        {
            if (!one.IsIncluded(v))
                return false;
        }
        return true;
    }

    public void FilterList(List<T> values) => CollectionFilterUtility.FilterList(values, this);
}

/// <summary>Filters items by a value derived from them.</summary>
public sealed class SelectFilter<InType, OutType>(Func<InType, OutType> transform, ICollectionFilter<OutType> filter) : ICollectionFilter<InType>
{
    public Func<InType, OutType> Transform { get; } = transform;
    public ICollectionFilter<OutType> Filter { get; } = filter;

    public bool IsIncluded(InType value) => Filter.IsIncluded(Transform(value));

    public void FilterList(List<InType> values) => CollectionFilterUtility.FilterList(values, this);
}

public static class ValueSelectFilter
{
    public static SelectFilter<InType, OutType> Create<InType, OutType>(
        Func<InType, OutType> transform, ICollectionFilter<OutType> filter) => new(transform, filter);
}

public static class CollectionFilterUtility
{
    /// <summary>Removes what the filter rejects; the rest keeps its order.</summary>
    public static void FilterList<T>(List<T> values, ICollectionFilter<T> filter) => values.RemoveAll(x => !filter.IsIncluded(x));

    /// <summary>Filters the source again at every enumeration. Without a filter, all items are included.</summary>
    public static IEnumerable<T> AllFilteredItems<T>(ICollectionFilter? filter, IEnumerable<T> source)
    {
        foreach (var item in source)
        {
            if (filter is null || filter.IsIncluded(item))
                yield return item;
        }
    }
}
