using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <remarks>User objects: the accessories, what to do with the chosen one, and the kind of the place that they are for.</remarks>
public sealed class GenericAccessorySelectView : TwoStepSelectView<GenericAccessorySelectViewModel, AccessoryInstanceDetails>
{
    public static void Show(
        IPopupFactory popupFactory, ListModel<AccessoryInstanceDetails> accessories, Action<AccessoryInstanceDetails> selected, string? kind = null) =>
        popupFactory.ShowPopupOnTopAsync<GenericAccessorySelectView>(accessories, selected, kind).Forget();

    protected override void OnViewInitialize(object?[]? userObjects) =>
        ViewModel.Initialize(GetUserObjectOrDefault<ListModel<AccessoryInstanceDetails>>(userObjects, 0) ?? [],
            (Action<AccessoryInstanceDetails>?)userObjects![1], GetUserStringOrDefault(userObjects, 2));
}
