using CommunityToolkit.Mvvm.Messaging.Messages;

namespace Brindle;

public sealed class LoginRefreshedMessage;

/// <summary>The loading screen may go.</summary>
public sealed class GameInitializationDoneMessage;

/// <summary>The saved volumes are set; sounds may play.</summary>
public sealed class GameInitialSoundSettingsSet;

public sealed class NetworkGetRestoreCodeMessageAsync : AsyncRequestMessage<string>;

public sealed class NetworkGetAdidMessageAsync : AsyncRequestMessage<string>;
