/*
 * Applies names and JSON from files to live components through reflection. Set and Wire both split
 * a name such as "Gate.OpenSeconds" into component type and member, look for the component on the
 * given object and below it, inactive ones included, and then for a fitting property. Set converts
 * the JSON to the property's type, turning ids into scene references through the caller's lookup;
 * Wire has the event's list bind a method by name. A name that leads nowhere ends in a
 * FormatException.
 */
using System.Collections;
using System.Reflection;
using System.Text.Json;
using Velmoor.Engine.Assets;

namespace Velmoor.Engine.Scenes;

/// <summary>Sets designer values and wires designer events by their names, as files write them.</summary>
internal static class DesignerValues
{
    /// <param name="thing">Has the component, or something below it has.</param>
    /// <param name="name">"Gate.OpenSeconds".</param>
    /// <param name="value">What the file says; objects and components go by their ids.</param>
    /// <param name="find">Gives an object by its id, or null.</param>
    public static void Set(SceneObject thing, string name, JsonElement value, Func<string, SceneObject?> find)
    {
        var (component, member) = FindMember(thing, name);
        var property = FindProperty(component, member, "value", property => property.SetMethod is not null);
        property.SetValue(component, Read(value, property.PropertyType, find));
    }

    /// <param name="thing">Has the event, or something below it has.</param>
    /// <param name="name">"Lever.OnPulled".</param>
    /// <param name="call">"north gate: Gate.Open", or "Gate.Open" for the thing's own.</param>
    /// <param name="find">Gives an object by its id, or null.</param>
    public static void Wire(SceneObject thing, string name, string call, Func<string, SceneObject?> find)
    {
        var (component, member) = FindMember(thing, name);
        var property = FindProperty(component, member, "event", property => typeof(IWired).IsAssignableFrom(property.PropertyType));
        var list = (IWired)property.GetValue(component)!;

        // In "north gate: Gate.Open" the colon is at 10: what precedes it is the id, the trimmed
        // rest names the method. Without a colon the index is -1, so the second slice starts at 0
        // and takes the whole text.
        var colon = call.IndexOf(':');
        var target = colon < 0 ? thing : FindObject(call[..colon].Trim(), find);
        var (called, method) = FindMember(target, call[(colon + 1)..].Trim());
        if (!list.TryWire(called, method))
            throw new FormatException($"{called.GetType().Name} has no method \"{method}\" that takes what {name} tells");
    }

    private static (Component Component, string Member) FindMember(SceneObject thing, string name)
    {
        if (name.Split('.') is not [var type, var member])
            throw new FormatException($"\"{name}\" should name a component and what is meant of it, such as \"Gate.OpenSeconds\"");
        // The first match wins, so of several Gates below the thing only one is reached.
        var component = thing.FindAllInChildren<Component>(includeInactive: true).Find(component => IsA(component.GetType(), type))
            ?? throw new FormatException($"{thing.Name} has no component {type}");
        return (component, member);
    }

    /// <summary>
    /// Climbs the base types, so "Gate" also finds a component whose class derives from Gate; the
    /// null above the topmost type ends the search.
    /// </summary>
    private static bool IsA(Type? type, string name) => type is not null && (type.Name == name || IsA(type.BaseType, name));

    private static PropertyInfo FindProperty(Component component, string name, string kind, Func<PropertyInfo, bool> isOfKind)
    {
        var type = component.GetType();
        var all = Cloning.ValuesOf(type).Where(isOfKind).ToList();
        return all.Find(property => property.Name == name)
            ?? throw new FormatException($"{type.Name} has no {kind} \"{name}\"; it has {string.Join(", ", all.Select(known => known.Name))}");
    }

    private static object? Read(JsonElement value, Type type, Func<string, SceneObject?> find)
    {
        if (IsInScene(type))
            return value.ValueKind == JsonValueKind.Null ? null : Reference(value.GetString()!, type, find);

        var item = type.IsArray ? type.GetElementType()!
            : type.IsGenericType && typeof(IList).IsAssignableFrom(type) ? type.GetGenericArguments()[0]
            : null;
        // Lists of plain values, such as float[], are deserialized whole like single values; only
        // lists of references need their ids looked up.
        if (item is null || !IsInScene(item))
            return value.Deserialize(type, DesignFile.Options);

        var items = value.EnumerateArray().Select(id => Reference(id.GetString()!, item, find)).ToArray();
        // The items sit in an object[], which neither a Gate[] property nor the List<Gate>
        // constructor accepts, so they move to an array of the exact item type. As its static type
        // is Array, CreateInstance takes it as one constructor argument and does not spread it.
        var array = Array.CreateInstance(item, items.Length);
        items.CopyTo(array, 0);
        return type.IsArray ? array : Activator.CreateInstance(type, array);
    }

    /// <summary>
    /// Transform does not derive from EngineObject, so it needs its own test.
    /// </summary>
    private static bool IsInScene(Type type) => typeof(EngineObject).IsAssignableFrom(type) || type == typeof(Transform);

    private static object Reference(string id, Type type, Func<string, SceneObject?> find)
    {
        var found = FindObject(id, find);
        if (type == typeof(SceneObject))
            return found;
        if (type == typeof(Transform))
            return found.Transform;
        return found.FindAllInChildren<Component>(includeInactive: true).Find(type.IsInstanceOfType)
            ?? throw new FormatException($"\"{id}\" has no {type.Name}");
    }

    private static SceneObject FindObject(string id, Func<string, SceneObject?> find) => find(id) ?? throw new FormatException($"there is no \"{id}\"");
}
