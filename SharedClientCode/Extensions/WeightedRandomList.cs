using System.Globalization;

namespace Duskmere;

/// <summary>Draws elements in proportion to their weights, which are whole and at least 1.</summary>
public sealed class WeightedRandomList<T>
{
    /// <summary>Entry i is the sum of the weights up to element i.</summary>
    private List<int> weights = [];

    private List<T> values = [];
    private int endValue;

    public WeightedRandomList()
    {
    }

    public WeightedRandomList(IEnumerable<KeyValuePair<T, int>> weightOfElement)
    {
        foreach (var (element, weight) in weightOfElement)
        {
            AddElementWithWeight(element, weight);
        }
    }

    public int Count => values.Count;

    public int EndValue => endValue;

    public List<T> Values => values;

    /// <summary>Leaves out items of weight 0.</summary>
    public static WeightedRandomList<T> BuildWeightedList<L>(List<L?> items)
        where L : T, IFrequencyItem
    {
        var list = new WeightedRandomList<T>();
        foreach (var item in items)
        {
            if (item is not null && item.Frequency() >= 1)
            {
                list.AddElementWithWeight(item, item.Frequency());
            }
        }

        return list;
    }

    /// <summary>For maps whose keys are the weights, as content files have them.</summary>
    public void AddItemsFromProbabilityToObjectDictionary(IEnumerable<KeyValuePair<string, T>> elementOfWeight)
    {
        foreach (var (weight, element) in elementOfWeight)
        {
            AddElementWithWeight(element, int.Parse(weight, CultureInfo.InvariantCulture));
        }
    }

    public void AddElementWithWeight(T element, int weight)
    {
        if (weight < 1)
        {
            throw new ArgumentException("0 weight in WeightedRandomList");
        }

        endValue = checked(endValue + weight);
        weights.Add(endValue);
        values.Add(element);
    }

    public T? GetRandomElement(CryptoRandom random) => Count == 0 ? default : values[DrawIndex(random)];

    public T RemoveRandomElement(CryptoRandom random)
    {
        if (Count == 0)
        {
            throw new InvalidOperationException("Tried to remove from an empty list");
        }

        var index = Count == 1 ? 0 : DrawIndex(random);
        var removed = values[index];
        var weight = WeightOf(index);
        values.RemoveAt(index);
        weights.RemoveAt(index);
        for (var i = index; i < weights.Count; i++)
        {
            weights[i] -= weight;
        }

        endValue -= weight;
        return removed;
    }

    public List<T> GetLowestWeightElementsWithCount(int n) => Pick(n, (weight, kept) => weight < kept);

    public List<T> GetHighestWeightElementsWithCount(int n) => Pick(n, (weight, kept) => weight > kept);

    public WeightedRandomList<T> Copy() => new() { values = [.. values], weights = [.. weights], endValue = endValue };

    private int DrawIndex(CryptoRandom random)
    {
        var drawn = random.Next(endValue);
        return weights.FindIndex(total => total > drawn);
    }

    private int WeightOf(int index) => weights[index] - (index == 0 ? 0 : weights[index - 1]);

    /// <summary>Fills n places in order; from then on an element takes the place of the one it beats by most.</summary>
    private List<T> Pick(int n, Func<int, int, bool> beats)
    {
        var kept = new List<int>();
        for (var i = 0; i < Count; i++)
        {
            if (kept.Count < n)
            {
                kept.Add(i);
                continue;
            }

            var loser = -1;
            for (var place = 0; place < kept.Count; place++)
            {
                var weight = WeightOf(kept[place]);
                if (beats(WeightOf(i), weight) && (loser < 0 || beats(WeightOf(kept[loser]), weight)))
                {
                    loser = place;
                }
            }

            if (loser >= 0)
            {
                kept[loser] = i;
            }
        }

        return kept.ConvertAll(i => values[i]);
    }
}
