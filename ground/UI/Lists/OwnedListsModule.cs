/*
 * Registers one shared ListChoices, so choices held without a save reach all its users.
 */
using Brindle;

namespace Nightlore;

internal sealed class OwnedListsModule : IServiceModule
{
    public void Register(ServiceSlots slots) => slots.Add(nameof(MonsterInstanceDetailsCollectionSortFilter), static x => x.RegisterService<ListChoices>().SingleInstance());
}
