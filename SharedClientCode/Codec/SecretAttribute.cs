namespace Duskmere;

/// <summary>Marks what must never reach a log: codes, sessions, passwords and what identifies a device or a person.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class SecretAttribute : Attribute;
