using System.Numerics;

namespace Nightlore;

/// <summary>Places the boxes of a quiz around the middle of their area. An odd one out goes to the middle column.</summary>
public static class QuizGrid
{
    private const float Gap = 40;

    /// <summary>Distances of a box from the left and the top edge of the area.</summary>
    public static Vector2[] Place(int count, Vector2 cell, Vector2 area)
    {
        if (count == 0)
            return [];
        var columns = Math.Clamp((int)(area.X / (cell.X + Gap)), 1, count);
        var rows = (count + columns - 1) / columns;
        var left = Centred(area.X, cell.X, columns);
        if (rows == 1)
            return [.. Enumerable.Range(0, count).Select(i => new Vector2(left + (cell.X + Gap) * i, Centred(area.Y, cell.Y, 1)))];

        var full = count % columns == 0 ? rows : rows - 1;
        var isOneOver = count % columns == 1;
        var places = new List<Vector2>(count);
        for (var column = 0; column < columns; column++)
        {
            var length = column == columns / 2 == isOneOver ? rows : full;
            var top = Centred(area.Y, cell.Y, length);
            for (var row = 0; row < length && places.Count < count; row++)
                places.Add(new(left + (cell.X + Gap) * column, top + (cell.Y + Gap) * row));
        }
        return [.. places];
    }

    private static float Centred(float room, float size, int count) => Math.Max(0, room - (size * count + Gap * Math.Max(0, count - 1))) / 2;
}
