/*
 * Ties tower guests to the list element that shows them.
 */
using Brindle;

namespace Nightlore;

[DefaultListElement(typeof(TowerGuestElement))]
public sealed class TowerGuestContentProvider : ListModelContentProvider<TowerGuest>;

public sealed class TowerGuestElement : ListElementT<TowerGuest>;
