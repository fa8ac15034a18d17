namespace Velmoor.Engine.Behaviours;

/// <summary>
/// Marks a method that behaviour scripts may call by name. Its parameters take whole and decimal numbers, texts and flags,
/// and may be optional; methods of the same name are told apart by them. A method that returns a bool has succeeded or
/// failed with it. One that returns nothing is called again each tick until it calls <see cref="BehaviourTree.Complete"/>.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class ScriptTaskAttribute(Type? dataType = null) : Attribute
{
    /// <summary>Each line that calls the task gets one of these as its <see cref="BehaviourTree.Data"/> when the tree is made.</summary>
    public Type? DataType { get; } = dataType;
}
