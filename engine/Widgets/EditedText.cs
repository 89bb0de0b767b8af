using System.Globalization;
using System.Text;

namespace Nightlore.Engine;

/// <summary>A text that is being typed: caret and selection are places between its letters.</summary>
public sealed class EditedText
{
    private const int MaxUndoSteps = 200;

    /// <summary>Former texts for undo, the latest last, and undone ones for redo.</summary>
    private readonly List<Snapshot> undoStack = [];
    private readonly List<Snapshot> redoStack = [];
    private Change lastChange;
    private int lastCaret;

    public string Text { get; private set; } = "";

    /// <summary>The caret: the place of the next letter.</summary>
    public int Caret { get; private set; }

    /// <summary>The other end of the selection; where the caret is when nothing is selected.</summary>
    public int Anchor { get; private set; }

    /// <summary>The greatest length; 0 sets no limit.</summary>
    public int Limit { get; set; }

    public bool TakesLines { get; set; }

    public int First => Math.Min(Caret, Anchor);
    public int End => Math.Max(Caret, Anchor);
    public bool HasSelection => Caret != Anchor;
    public string Selected => Text[First..End];

    public void Reset(string text)
    {
        var clean = Clean(text, Limit > 0 ? Limit : int.MaxValue);
        // Listeners often set the text to what it already is.
        if (clean != Text)
        {
            undoStack.Clear();
            redoStack.Clear();
            lastChange = Change.Other;
        }
        Text = clean;
        Caret = Anchor = Math.Min(Caret, Text.Length);
    }

    public void MoveTo(int place, bool selects)
    {
        Caret = Math.Clamp(place, 0, Text.Length);
        if (!selects)
            Anchor = Caret;
    }

    public void Select(int first, int end)
    {
        Anchor = Math.Clamp(first, 0, Text.Length);
        Caret = Math.Clamp(end, 0, Text.Length);
    }

    /// <summary>Replaces the selection; what is beyond the limit is left out.</summary>
    public void Insert(string text)
    {
        Remember(text.Length == 0 ? Change.Deleting : new StringInfo(text).LengthInTextElements == 1 ? Change.Typing : Change.Other, text);
        Replace(text);
    }

    /// <summary>Deletes the selection, or what lies between the caret and the given place.</summary>
    public void Delete(int to)
    {
        Remember(Change.Deleting, "");
        if (!HasSelection)
            Caret = Math.Clamp(to, 0, Text.Length);
        Replace("");
    }

    /// <summary>Takes back the last change: a word that was typed, what was deleted in one go, a paste.</summary>
    public void Undo() => Exchange(undoStack, redoStack);

    public void Redo() => Exchange(redoStack, undoStack);

    private void Exchange(List<Snapshot> from, List<Snapshot> to)
    {
        if (from.Count == 0)
            return;
        to.Add(new(Text, Caret, Anchor));
        (Text, Caret, Anchor) = from[^1];
        from.RemoveAt(from.Count - 1);
        lastChange = Change.Other;
    }

    /// <summary>Keeps the current text for undo. Letters of one word, and deletions one after the other, count as one step.</summary>
    private void Remember(Change change, string typed)
    {
        var joins = change != Change.Other && change == lastChange && Caret == lastCaret && !HasSelection
            && (change == Change.Deleting || char.IsWhiteSpace(typed[0]) || Caret == 0 || !char.IsWhiteSpace(Text[Caret - 1]));
        if (!joins && (undoStack.Count == 0 || undoStack[^1].Text != Text))
        {
            undoStack.Add(new(Text, Caret, Anchor));
            if (undoStack.Count > MaxUndoSteps)
                undoStack.RemoveAt(0);
        }
        lastChange = change;
        redoStack.Clear();
    }

    private void Replace(string text)
    {
        var room = Limit > 0 ? Math.Max(0, Limit - (Text.Length - (End - First))) : int.MaxValue;
        var added = Clean(text, room);
        var at = First;
        Text = string.Concat(Text.AsSpan(0, at), added, Text.AsSpan(End));
        Caret = Anchor = lastCaret = at + added.Length;
    }

    /// <summary>Returns the next place to the left or right. A letter is never separated from its accent, nor a composed emoji divided.</summary>
    public int Step(int direction, bool byWord)
    {
        var at = StepOnce(Caret, direction);
        if (!byWord)
            return at;
        while (at > 0 && at < Text.Length && !IsWordStart(at))
            at = StepOnce(at, direction);
        return at;
    }

    private bool IsWordStart(int at) => char.IsLetterOrDigit(Text[at]) && !char.IsLetterOrDigit(Text[at - 1]) || Text[at - 1] == '\n';

    private int StepOnce(int from, int direction)
    {
        if (direction > 0)
            return from >= Text.Length ? Text.Length : from + StringInfo.GetNextTextElementLength(Text, from);

        var start = from > 0 ? Text.LastIndexOf('\n', Math.Max(0, from - 2)) + 1 : 0;
        if (start >= from)
            start = Math.Max(0, from - 1);
        for (var next = start; next < from; next += StringInfo.GetNextTextElementLength(Text, next))
            start = next;
        return start;
    }

    private string Clean(string text, int room)
    {
        var clean = new StringBuilder(text.Length);
        text = text.Replace("\r\n", "\n").Replace('\r', '\n');
        for (var i = 0; i < text.Length;)
        {
            var length = StringInfo.GetNextTextElementLength(text, i);
            var letter = text[i] == '\n' && !TakesLines ? ' ' : text[i];
            if (clean.Length + length > room)
                break;
            if (length > 1)
                clean.Append(text, i, length);
            else if (letter == '\n' || !char.IsControl(letter))
                clean.Append(letter);
            i += length;
        }
        return clean.ToString();
    }

    private enum Change
    {
        Other,
        Typing,
        Deleting,
    }

    private readonly record struct Snapshot(string Text, int Caret, int Anchor);
}
