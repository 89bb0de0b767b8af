/*
 * Lets a player rewrite a post, recomputing the input's character limit at each text change from
 * the new text and the limit the input had at creation.
 */
using Nightlore.Engine;

namespace Nightlore;

public sealed class CommentEditTextInputViewModel(INLInventoryProvider inventory) : CostViewModel(inventory);

/// <summary>Asks for the new text of a post.</summary>
public sealed class CommentEditTextInputView : TextInputView<CommentEditTextInputViewModel>
{
    private int defaultInputLimit;

    [Wired]
    public void OnTextChanged(string text) => TextInput.CharacterLimit = CommentLimit.LengthFor(text, defaultInputLimit);

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        base.OnViewInitialize(userObjects);
        ViewModel.Initialize(0);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        // Must be read before OnTextChanged overwrites CharacterLimit, or later limits would build
        // on a computed one.
        defaultInputLimit = CommentLimit.Of(TextInput);
    }
}
