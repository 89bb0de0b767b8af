/*
 * Lists a whole catalogue, where IModelContainerProvider looks up a single record.
 */
namespace Brindle.Battle;

public interface IModelContainerProviderEnumerable<T>
    where T : Model
{
    IEnumerable<T> AllModels();

    IEnumerable<string> AllModelNames();
}
