namespace Duskmere;

/// <summary>The items come as side effects.</summary>
public sealed class CollectionItemsResponse : GameResponse;
