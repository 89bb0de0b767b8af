using System.Globalization;
using System.Text.Json;

namespace Nightlore.Engine;

/// <summary>
/// Moves that all skeletons share. Curves for parts that a skeleton doesn't have are ignored.
/// A character may have their own version of a move: another move in its place, another pace, another strength.
/// </summary>
public sealed class FigureMoves
{
    /// <summary>The name of the curves that move all parts together, around the feet. The shadow stays on the ground.</summary>
    public const string Whole = "Figure";

    private const string Poses = "Poses";
    private const string Ways = "Ways";

    private readonly Dictionary<string, FigureMove> moves;

    /// <summary>The characters' own versions of moves. Each is built when a figure first uses it.</summary>
    private readonly Dictionary<string, Dictionary<string, Lazy<FigureMove>>> ways = [];

    private FigureMoves(Dictionary<string, FigureMove> moves) => this.moves = moves;

    public IReadOnlyCollection<string> Names => moves.Keys;

    /// <param name="way">The key of a character who may have their own version of the move.</param>
    public FigureMove? Find(string name, string way = "") =>
        ways.TryGetValue(way, out var own) && own.TryGetValue(name, out var special) ? special.Value : moves.GetValueOrDefault(name);

    public static FigureMoves Read(ResourceLocation location)
    {
        var file = JsonSerializer.Deserialize<Dictionary<string, Dictionary<string, Dictionary<string, string>>>>(File.ReadAllText(location.File))!;
        try
        {
            var poses = new FigurePoses(file.GetValueOrDefault(Poses) ?? []);
            var all = new FigureMoves(file.Where(static x => x.Key is not (Poses or Ways))
                .ToDictionary(static x => x.Key, x => FigureMove.Read(x.Key, x.Value, poses)));
            foreach (var (way, own) in file.GetValueOrDefault(Ways) ?? [])
                all.ways[way] = own.ToDictionary(static x => x.Key, x => all.ReadWay(x.Key, x.Value));
            return all;
        }
        catch (FormatException e)
        {
            throw new FormatException($"{location.File}: {e.Message}", e);
        }
    }

    /// <summary>Reads a character's version of a move: another move with its speed and strength, such as "Bounce 1.2 0.8".</summary>
    private Lazy<FigureMove> ReadWay(string name, string text)
    {
        var parts = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (!moves.TryGetValue(parts[0], out var move))
            throw new FormatException($"There is no move '{parts[0]}'{NearMiss.Hint(parts[0], moves.Keys)}");
        var (pace, strength) = (Number(1), Number(2));
        return new(() => move.As(name, pace, strength));

        float Number(int index) => index < parts.Length ? float.Parse(parts[index], CultureInfo.InvariantCulture) : 1;
    }
}
