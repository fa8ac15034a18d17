namespace Velmoor.Engine.Hosting;

/// <summary>Marks a static method without parameters that runs at every start of a game, before its first scene.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class AtStartAttribute : Attribute;
