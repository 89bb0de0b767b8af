/*
 * Offers one ModelContainer through both the lookup and the listing interface. The methods are
 * virtual, so a subclass can replace them one by one.
 */
namespace Brindle.Battle;

public class ModelContainerProvider<T>(Dictionary<string, T> data) : IModelContainerProvider<T>, IModelContainerProviderEnumerable<T>
    where T : Model
{
    private readonly ModelContainer<T> modelContainer = new(data);

    public virtual T? Get(string type) => modelContainer.Get(type);

    public virtual IEnumerable<T> AllModels() => modelContainer.AllModels();

    public virtual IEnumerable<string> AllModelNames() => modelContainer.AllModelNames();
}
