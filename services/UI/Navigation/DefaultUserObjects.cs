using Brindle;
using CommunityToolkit.Mvvm.Messaging;

namespace Nightlore;

/// <summary>A screen hands those above it what they are about, also when they are opened by their route alone.</summary>
public static class DefaultUserObjects
{
    /// <param name="find">Gives the user objects for a route; null for routes that aren't the screen's.</param>
    public static void ProvideUserObjects<T>(this IMessenger messenger, T screen, Func<T, string, object?[]?> find) where T : class =>
        messenger.Register<T, PleaseProvideDefaultUserObjects_NavigateRequestMessage>(screen, (x, request) =>
        {
            if (!request.HasReceivedResponse && find(x, request.DesiredNavigateTo) is { } objects)
                request.Reply(objects!);
        });
}
