using Duskmere;

namespace Nightlore.Server;

/// <summary>A kind of record that answers contain, see <see cref="SideEffects.Kinds"/>.</summary>
/// <param name="StoreAgain">Stores an owner's record as it is, so that the next answer contains it.</param>
internal sealed record ToldKind(string Name, Action<object, string, Player, Incidentals> Tell, Action<World, string, string> StoreAgain)
{
    public static ToldKind Of<T>(Action<T, string, Player, Incidentals> tell)
        where T : class =>
        new(typeof(T).Name, (x, key, player, news) => tell((T)x, key, player, news), static (world, uid, key) =>
        {
            if (world.Find<T>(uid, key) is { } thing)
                world.Store(uid, thing, key);
            else
                world.Delete<T>(uid, key);
        });
}
