using Brindle;

namespace Nightlore;

public sealed class MenuMonsterContentProvider : ListModelContentProvider<MenuMonster>;

public sealed class MenuBackgroundContentProvider : ListModelContentProvider<MenuBackground>;

public sealed class MenuMonsterListElement : ListElementT<MenuMonster>
{
    public string? Thumbnail => Item?.Monster is { } monster ? $"Thumbnails/{monster.Name}.png" : null;

    protected override void HandleAfterItemChanged(MenuMonster? old, MenuMonster? value) => OnPropertyChanged(nameof(Thumbnail));
}

public sealed class MenuBackgroundListElement : ListElementT<MenuBackground>;
