namespace Velmoor.Engine.Hosting;

/// <summary>
/// Marks a static field that all running games of the process share on purpose, such as content that was read once.
/// What it holds must be safe from several threads and must not depend on play.
/// </summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class SharedByAllGamesAttribute : Attribute;
