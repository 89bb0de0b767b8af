/*
 * Keeps its members in one list, split by a count: the enabled ones lie before the boundary, the
 * disabled ones behind it. A dictionary holds each member's position, so lookups need no search.
 * Enabling, disabling and removing swap a member across the boundary or to the end, then move the
 * boundary or cut the list. Count and the index getter see only the enabled part, while Contains,
 * IndexOf and RemoveAll cover both.
 */
using System.Collections;

namespace Brindle;

/// <summary>
/// A set whose enabled members come first and can be indexed. All operations but sorting and removing by a condition take constant time,
/// and therefore change the order of the members.
/// </summary>
public sealed class IndexedSet<T> : IList<T> where T : notnull
{
    private readonly List<T> m_List = [];
    private readonly Dictionary<T, int> m_Dictionary = [];
    private int m_EnabledObjectCount;

    /// <summary>The number of enabled members.</summary>
    public int Count => m_EnabledObjectCount;

    /// <summary>The number of all members, enabled or not.</summary>
    public int Capacity => m_List.Count;
    public bool IsReadOnly => false;

    public T this[int index]
    {
        get => index >= 0 && index < m_EnabledObjectCount ? m_List[index] : throw new IndexOutOfRangeException();
        set
        {
            var former = m_List[index];
            // Add comes first because it throws on a value that is already a member, before
            // anything has changed.
            m_Dictionary.Add(value, index);
            m_Dictionary.Remove(former);
            m_List[index] = value;
        }
    }

    public void Add(T item) => Add(item, true);

    public void Add(T item, bool isActive)
    {
        m_Dictionary.Add(item, m_List.Count);
        m_List.Add(item);
        if (isActive)
            EnableItem(item);
    }

    /// <summary>Adds a member, or enables or disables an existing one. Returns true when it was added.</summary>
    public bool AddUnique(T item, bool isActive = true)
    {
        if (m_Dictionary.ContainsKey(item))
        {
            _ = isActive ? EnableItem(item) : DisableItem(item);
            return false;
        }
        Add(item, isActive);
        return true;
    }

    public bool EnableItem(T item)
    {
        if (!m_Dictionary.TryGetValue(item, out var index))
            return false;
        // The first disabled member changes places with the item, then the boundary moves past it:
        // with A B | C D, enabling D gives A B D | C.
        if (index >= m_EnabledObjectCount)
            Swap(index, m_EnabledObjectCount++);
        return true;
    }

    public bool DisableItem(T item)
    {
        if (!m_Dictionary.TryGetValue(item, out var index))
            return false;
        if (index < m_EnabledObjectCount)
            Swap(index, --m_EnabledObjectCount);
        return true;
    }

    public bool Remove(T item)
    {
        if (!m_Dictionary.TryGetValue(item, out var index))
            return false;
        RemoveAt(index);
        return true;
    }

    public void RemoveAt(int index)
    {
        var item = m_List[index];
        // An enabled member first becomes the last enabled one, so that the list's last member can
        // fill the gap without crossing into the enabled part. Removing A from A B C | D E gives C
        // B | A D E, then C B | E D.
        if (index < m_EnabledObjectCount)
        {
            Swap(index, --m_EnabledObjectCount);
            index = m_EnabledObjectCount;
        }
        Swap(index, m_List.Count - 1);
        m_List.RemoveAt(m_List.Count - 1);
        m_Dictionary.Remove(item);
    }

    public void Clear()
    {
        m_List.Clear();
        m_Dictionary.Clear();
        m_EnabledObjectCount = 0;
    }

    public bool Contains(T item) => m_Dictionary.ContainsKey(item);

    /// <summary>
    /// A result of Count or more means that the member is disabled.
    /// </summary>
    public int IndexOf(T item) => m_Dictionary.TryGetValue(item, out var index) ? index : -1;

    public void CopyTo(T[] array, int arrayIndex) => m_List.CopyTo(array, arrayIndex);

    public void Insert(int index, T item) =>
        throw new NotSupportedException("Random Insertion is semantically invalid, since this structure does not guarantee ordering.");

    public void RemoveAll(Predicate<T> match)
    {
        // RemoveAt puts a member that wasn't tested yet at i, so i advances only when nothing was
        // removed.
        for (var i = 0; i < m_List.Count;)
        {
            if (match(m_List[i]))
                RemoveAt(i);
            else
                i++;
        }
    }

    /// <summary>Sorts all members together, so that other members may be enabled afterwards.</summary>
    public void Sort(Comparison<T> comparison)
    {
        // The boundary stays where it is, so the first Count members of the new order are the
        // enabled ones.
        m_List.Sort(comparison);
        for (var i = 0; i < m_List.Count; i++)
            m_Dictionary[m_List[i]] = i;
    }

    public IEnumerator<T> GetEnumerator() => throw new NotImplementedException();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    private void Swap(int a, int b)
    {
        if (a == b)
            return;
        (m_List[a], m_List[b]) = (m_List[b], m_List[a]);
        (m_Dictionary[m_List[a]], m_Dictionary[m_List[b]]) = (a, b);
    }
}
