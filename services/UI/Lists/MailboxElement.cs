using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed class MailboxElement : ListElementT<MailboxRow>
{
    /// <summary>Has no markup, since other players may have written the text.</summary>
    [Authored] private Label descriptionText = null!;
    [Authored] private Label? moreText;

    /// <summary>False once the present is claimed.</summary>
    public bool HasThings => Item?.Payout is not null;

    public override void OnUpdated()
    {
        base.OnUpdated();
        if (Item is not null)
            ShowDescriptionAsync(Item).Forget();
    }

    protected override void HandleAfterItemChanged(MailboxRow? old, MailboxRow? value)
    {
        descriptionText.Text = "";
        if (moreText != null)
            moreText.Text = "";
        OnPropertyChanged(nameof(HasThings));
    }

    private async Task ShowDescriptionAsync(MailboxRow mail)
    {
        if (ContentProvider is not MailBoxListContentProvider mails || await mails.LocalizedDescription(mail) is not { } text)
            return;
        var more = moreText == null ? null : await mails.LocalizedText(mail);
        // The cell may show another mail by now, or none.
        if (IsDestroyed || !ReferenceEquals(Item, mail))
            return;
        descriptionText.Text = text;
        if (moreText != null)
            moreText.Text = more ?? "";
    }
}
