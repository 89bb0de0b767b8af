/*
 * Registers the lists page and defines its items: tales, treasures, friends and letters, which as
 * records are compared by value.
 */
using Nightlore.Engine;

namespace Brindle;

[Gallery("Lists", "Foundation")]
public sealed class ListsPage() : TemplatePage("Gallery/Lists");

public sealed record ListsPageTale(string Title, string Text);

public sealed record ListsPageTreasure(string Picture, int Count);

public sealed record ListsPageFriend(string Name, string About, string Picture);

public sealed record ListsPageLetter(string Text, bool IsOwn);
