using Nightlore.Engine;

namespace Nightlore;

/// <summary>What is seen until the loading screen stands.</summary>
public sealed class SplashScreenController : Component;
