namespace Brindle;

/// <summary>Compares by several comparers: the first one that finds a difference decides. Contains one comparer of each type.</summary>
public sealed class MultiComparer<T> : IComparer<T>
{
    private readonly List<IComparer<T>> comparers = [];
    private bool invert;

    public int Count => comparers.Count;

    public static MultiComparer<T> Create(IComparer<T> comparer)
    {
        var chain = new MultiComparer<T>();
        chain.comparers.Add(comparer);
        return chain;
    }

    /// <summary>Replaces the comparer of this type in its place, or adds it at the end.</summary>
    public void AddComparer<ComparerT>(ComparerT comparer) where ComparerT : IComparer<T>
    {
        var index = IndexOf<ComparerT>();
        if (index < 0)
            comparers.Add(comparer);
        else
            comparers[index] = comparer;
    }

    /// <summary>Inserts a comparer. A former one of this type is removed first, so the index doesn't count it.</summary>
    public void InsertComparer<ComparerT>(int insertIndex, ComparerT comparer) where ComparerT : IComparer<T>
    {
        var index = IndexOf<ComparerT>();
        if (index >= 0)
            comparers.RemoveAt(index);
        comparers.Insert(insertIndex, comparer);
    }

    public bool TryGetComparer<ComparerT>(out ComparerT? comparerT) where ComparerT : IComparer<T>
    {
        var index = IndexOf<ComparerT>();
        comparerT = index < 0 ? default : (ComparerT)comparers[index];
        return index >= 0;
    }

    public bool TryPopComparer<ComparerT>(out ComparerT? comparerT) where ComparerT : IComparer<T>
    {
        var index = IndexOf<ComparerT>();
        comparerT = index < 0 ? default : (ComparerT)comparers[index];
        if (index >= 0)
            comparers.RemoveAt(index);
        return index >= 0;
    }

    /// <summary>Reverses the whole order, or restores it.</summary>
    public void Invert(bool enable) => invert = enable;

    public int Compare(T? x, T? y)
    {
        foreach (var comparer in comparers)
        {
            var order = comparer.Compare(x, y);
            if (order != 0)
                return invert ? -Math.Max(order, -int.MaxValue) : order;
        }
        return 0;
    }

    private int IndexOf<ComparerT>() => comparers.FindIndex(static x => x is ComparerT);
}

/// <summary>Compares two items by values derived from them.</summary>
public sealed class ValueTransformComparer<SourceT, DestT>(Func<SourceT, DestT> mapper, IComparer<DestT> comparer) : IComparer<SourceT>
{
    public Func<SourceT, DestT> Mapper { get; } = mapper ?? throw new ArgumentNullException(nameof(mapper));
    public IComparer<DestT> Comparer { get; } = comparer ?? throw new ArgumentNullException(nameof(comparer));

    public int Compare(SourceT? x, SourceT? y) => Comparer.Compare(Mapper(x!), Mapper(y!));
}
