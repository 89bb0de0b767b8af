namespace Nightlore.Engine;

/// <summary>The running components that are called in every frame, by execution order, then in the order in which they were added.</summary>
internal sealed class UpdateList
{
    private readonly Slots updates = new(Callbacks.Update, static x => x.UpdateSlot, static (x, slot) => x.UpdateSlot = slot);
    private readonly Slots lateUpdates = new(Callbacks.LateUpdate, static x => x.LateUpdateSlot, static (x, slot) => x.LateUpdateSlot = slot);

    public void Add(Component component)
    {
        updates.Add(component);
        lateUpdates.Add(component);
    }

    public void Remove(Component component)
    {
        updates.Remove(component);
        lateUpdates.Remove(component);
    }

    public void Update() => updates.Run();

    public void LateUpdate() => lateUpdates.Run();

    private sealed class Slots(Callbacks callback, Func<Component, int> slotOf, Action<Component, int> setSlot)
    {
        private readonly SortedList<int, List<Component?>> byOrder = [];

        public void Add(Component component)
        {
            if (!component.Wants(callback))
                return;
            if (!byOrder.TryGetValue(component.Order, out var list))
                byOrder.Add(component.Order, list = []);
            setSlot(component, list.Count);
            list.Add(component);
        }

        public void Remove(Component component)
        {
            var slot = slotOf(component);
            if (slot < 0)
                return;
            byOrder[component.Order][slot] = null;
            setSlot(component, -1);
        }

        public void Run()
        {
            // Searched again after each list, because a call may have added a list for another order.
            for (var at = 0; at < byOrder.Count;)
            {
                var order = byOrder.Keys[at];
                var list = byOrder.Values[at];
                var count = list.Count;
                var holes = 0;
                for (var i = 0; i < count; i++)
                {
                    if (list[i] is not { } component)
                        holes++;
                    else if (component.IsStarted)
                        component.Call(callback);
                }
                if (holes > 0)
                    Compact(list);
                at = byOrder.IndexOfKey(order) + 1;
            }
        }

        private void Compact(List<Component?> list)
        {
            var kept = 0;
            for (var i = 0; i < list.Count; i++)
            {
                if (list[i] is not { } component)
                    continue;
                setSlot(component, kept);
                list[kept++] = component;
            }
            list.RemoveRange(kept, list.Count - kept);
        }
    }
}
