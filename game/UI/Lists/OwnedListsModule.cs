/*
 * Registers ListChoices as one shared instance in the container, under the slot named after
 * MonsterInstanceDetailsCollectionSortFilter.
 */
namespace Nightlore;

internal sealed class OwnedListsModule : IServiceModule
{
    public void Register(ServiceSlots slots) => slots.Add(nameof(MonsterInstanceDetailsCollectionSortFilter), static x => Autofac.RegistrationExtensions.RegisterType<ListChoices>(x).SingleInstance());
}
