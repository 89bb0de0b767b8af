using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public class ItemLocationElement : ListElementT<ItemLocation>
{
    [Inject] private PopupNavigation navigation = null!;
    [Inject] private IEnumerable<IDoor> doors = null!;

    public bool IsClosed => Door is not null;

    /// <summary>A special has a name of its own.</summary>
    public string? NameKey => Item?.Popup.Split('?') is [_, var special] ? special + "Name" : Item?.Popup;

    private IDoor? Door => Item is { } place ? doors.FirstOrDefault(x => x.IsClosed(place.Popup)) : null;

    [Wired]
    public void GoToPopup()
    {
        if (Item is not { } place)
            return;
        if (Door is { } door)
        {
            door.Explain();
            return;
        }
        var message = CreateMessage(place);
        navigation.LeadAsync(message.Name, message.UserObjects).Forget();
    }

    protected virtual NavigateMessage CreateMessage(ItemLocation place) => new(place.Popup, [true]);

    protected override void HandleAfterItemChanged(ItemLocation? old, ItemLocation? value)
    {
        OnPropertyChanged(nameof(IsClosed));
        OnPropertyChanged(nameof(NameKey));
    }
}
