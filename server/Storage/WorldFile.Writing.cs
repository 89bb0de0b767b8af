using Microsoft.Data.Sqlite;

namespace Nightlore.Server;

/// <summary>Writing: one thread commits the changes of many transactions at a time, and a second one waits for the disk.</summary>
internal sealed partial class WorldFile
{
    private static readonly WorldChanges nothing = new(0, [], [], [], [], [], null, long.MaxValue);

    /// <summary>The loop of the writing thread. In the thread pool it would wait behind thousands of answers each time.</summary>
    private void WriteOn()
    {
        while (!isEnding || !wishes.IsEmpty)
        {
            if (wishes.IsEmpty)
                wished.WaitOne();
            else
                WriteWishes();
        }
    }

    private void WriteWishes()
    {
        turn.Wait();
        var together = new List<Wish>();
        try
        {
            while (together.Count < MostTogether && wishes.TryDequeue(out var next))
                together.Add(next);
            Write(together);
        }
        catch (Exception) when (together.Count > 1)
        {
            // One of them caused it: the others are stored without it.
            together.ForEach(WriteSingly);
        }
        catch (Exception e)
        {
            together.ForEach(x => x.Written.TrySetException(e));
        }
        finally
        {
            try
            {
                writer.End();
            }
            finally
            {
                turn.Release();
            }
        }
    }

    private void WriteSingly(Wish wish)
    {
        try
        {
            writer.End();
            Write([wish]);
        }
        catch (Exception e)
        {
            wish.Written.TrySetException(e);
        }
    }

    /// <summary>
    /// The loop of the saving thread: it flushes commits to the disk while the next one is written. Players get their answers only after that,
    /// so a power cut loses nothing that was answered.
    /// </summary>
    private void SaveOn()
    {
        while (!isEnding || !unsaved.IsEmpty)
        {
            if (unsaved.IsEmpty)
            {
                written.WaitOne();
                continue;
            }
            var saved = new List<Wish>();
            while (unsaved.TryDequeue(out var next))
                saved.Add(next);
            try
            {
                journal.Flush();
                saved.ForEach(x => Stored(x.Changes));
                saved.ForEach(static x => x.Written.SetResult(x.Order));
                // Last, because it needn't succeed: on some full disks, not even the same file can be written again.
                if (saved.Max(static x => x.Order) is { } last)
                    Note?.Write(last);
            }
            catch (Exception e)
            {
                saved.ForEach(x => x.Written.TrySetException(e));
            }
        }
    }

    /// <summary>Completes when all commits until now are on the disk.</summary>
    public Task WaitForDiskAsync() => Save(new(nothing, new(TaskCreationOptions.RunContinuationsAsynchronously)));

    private Task<long?> Save(Wish wish)
    {
        unsaved.Enqueue(wish);
        written.Set();
        return wish.Written.Task;
    }

    private void Write(List<Wish> together)
    {
        var last = Begin();
        foreach (var wish in together)
        {
            var changes = wish.Changes;
            changes.Contested = marks.FindChangedSince(changes.Seen, changes.Basis);
            var isOverdue = changes.Seen < foreignOrder || changes.Contested is not null;
            wish.Order = isOverdue ? null : ++last;
            if (!isOverdue)
                Apply(changes, last);
        }
        if (last > order)
            Commit(last);
        foreach (var wish in together)
        {
            if (wish.Order is { } change)
            {
                TellStored(wish.Changes, change);
                Save(wish);
            }
            else
            {
                wish.Written.SetResult(null);
            }
        }
        Jobs.Plan(together.Min(static x => x.Order is null ? long.MaxValue : x.Changes.FirstJob));
    }

    /// <returns>The number of the last change.</returns>
    private long Begin()
    {
        journal.RequireWhole();
        begin.With().Run();
        var last = writer.ReadOrder();
        if (last != order)
        {
            Volatile.Write(ref foreignOrder, last);
            Volatile.Write(ref order, last);
        }
        return last;
    }

    private void Commit(long last)
    {
        try
        {
            setOrder.With(last).Run();
            commit.With().Run();
        }
        catch (SqliteException e) when (IsRefusal(e))
        {
            // SQLite itself flushes the journal's first change after each checkpoint.
            journal.Refuse(e);
            throw;
        }
        Volatile.Write(ref order, last);
        journal.CheckpointIfDue(writer.FinishCheckpoint);
    }

    private void Apply(WorldChanges changes, long change)
    {
        journal.Count(changes.Things.Count + changes.Lists.Length + 1);
        foreach (var thing in changes.Things)
            Apply(thing, change);
        foreach (var entry in changes.Histories)
            Apply(entry, change);
        foreach (ref var list in changes.Lists.AsSpan())
        {
            if (list is { List: { } name, By: not null })
                list = list.After(writer.EntryOf(name, list.Member));
            Apply(list, change);
        }
        if (changes.Call is { } call)
        {
            Answers.Expect(call);
            remember.With(change, call.Caller, call.Id, call.Sealed, call.At).Run();
            while (Answers.ForgetOldest(call.At) is { } last)
                forget.With(last).Run();
            foreach (var outlived in Answers.TakeOutlived())
                forgetOne.With(outlived).Run();
            marks.Set(ChangeMarks.Of(call.Caller, call.Id), change);
        }
    }

    private void Apply(ThingChange thing, long change)
    {
        var (owner, kind, key, json, _) = thing;
        (json is null ? delete.With(owner, kind, key) : store.With(owner, kind, key, json)).Run();
        marks.Set(ChangeMarks.Of(owner), change);
        marks.Set(ChangeMarks.Of(owner, kind), change);
        marks.Set(ChangeMarks.Of(owner, kind, key), change);
        cache.FindToChange(owner)?.Expect(kind, key, change);
    }

    private void Apply(HistoryChange added, long change)
    {
        var history = added.History;
        marks.Set(ChangeMarks.Of(history), change);
        if (added.Entry is not { } entry)
        {
            forgetHistory.With(history).Run();
            return;
        }
        addToHistory.With(history, added.Key, entry, added.At).Run();
        foreach (var (number, key) in findOutdated.With(history, added.Most, added.Since, added.Days).All(static x => (x.Number(0), x.Text(1))))
        {
            forgetEntry.With(number).Run();
            foreach (var kind in kindsOf.With(history, key).All(static x => x.Text(0)))
                Apply(new ThingChange(history, kind, key, null), change);
        }
    }

    /// <summary>Updates the caches after a commit.</summary>
    private void TellStored(WorldChanges changes, long change)
    {
        // Not before the commit: if that fails, the next change gets the same number.
        if (changes.Call is { } call)
            Answers.Count(call, change);
        foreach (var (owner, kind, key, json, left) in changes.Things)
            cache.FindToChange(owner)?.Change(kind, key, json?.Bytes, change, left);
        foreach (var (list, member, entry, _, _) in changes.Lists)
        {
            if (list is not null)
                cache.FindToChange(member)?.Change(list, entry, change);
            foreach (var (name, ranking) in rankings)
            {
                if (list is null || name == list)
                    ranking.Change(member, entry, change);
            }
        }
        Volatile.Write(ref told, change);
    }

    private void Apply(ListChange change, long order)
    {
        if (change.List is not { } list)
        {
            foreach (var one in listsOf.With(change.Member).All(static x => x.Text(0)))
                Mark(one);
            leaveAll.With(change.Member).Run();
            marks.Set(ChangeMarks.Of(change.Member), order);
            cache.Drop(change.Member);
            return;
        }
        (change.Entry is { } entry ? enter.With(list, change.Member, entry.Value, entry.Note) : leave.With(list, change.Member)).Run();
        Mark(list);
        marks.Set(ChangeMarks.Of(change.Member), order);
        cache.FindToChange(change.Member)?.Expect(list);

        void Mark(string name)
        {
            marks.Set(ChangeMarks.Of(name), order);
            marks.Set(ChangeMarks.Of(name, change.Member), order);
        }
    }
}
