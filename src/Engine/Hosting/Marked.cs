/*
 * Scans the metadata of the Velmoor*.dll files beside the program for attributes and hands back
 * the members that carry them. Methods, Fields and Types each filter one list per attribute type,
 * which Members builds on first request and keeps for the life of the process. Read makes that
 * list for one assembly, asking IsOf about each attribute entry and resolving just the matches
 * into reflection objects. Members come in ordinal order of file names, then in metadata order.
 */
using System.Collections.Concurrent;
using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;

namespace Velmoor.Engine.Hosting;

/// <summary>
/// Finds what our own code has marked with an attribute: templates, tables, start hooks. It reads the assemblies'
/// metadata, so that nothing unmarked is loaded.
/// </summary>
public static class Marked
{
    private static readonly Lazy<IReadOnlyList<Assembly>> OwnAssemblies = new(FindOwnAssemblies);
    /// <summary>
    /// Games on several threads may ask at once. Two may then build the same list, but GetOrAdd
    /// gives both the one that was stored, so a list must not change afterwards.
    /// </summary>
    [SharedByAllGames] private static readonly ConcurrentDictionary<Type, IReadOnlyList<MemberInfo>> Known = new();

    public static IReadOnlyList<Assembly> Assemblies => OwnAssemblies.Value;

    public static IEnumerable<MethodInfo> Methods<TAttribute>() where TAttribute : Attribute =>
        Members(typeof(TAttribute)).OfType<MethodInfo>();

    public static IEnumerable<FieldInfo> Fields<TAttribute>() where TAttribute : Attribute =>
        Members(typeof(TAttribute)).OfType<FieldInfo>();

    public static IEnumerable<Type> Types<TAttribute>() where TAttribute : Attribute =>
        Members(typeof(TAttribute)).OfType<Type>();

    private static IReadOnlyList<MemberInfo> Members(Type attribute) =>
        Known.GetOrAdd(attribute, static attribute => Assemblies.SelectMany(assembly => Read(assembly, attribute)).ToList());

    private static unsafe List<MemberInfo> Read(Assembly assembly, Type attribute)
    {
        var found = new List<MemberInfo>();
        if (!assembly.TryGetRawMetadata(out var blob, out var length))
            return found;

        // The reader works on the assembly's own memory through a bare pointer, which holds
        // because OwnAssemblies keeps the assembly loaded.
        var reader = new MetadataReader(blob, length);
        foreach (var handle in reader.CustomAttributes)
        {
            var mark = reader.GetCustomAttribute(handle);
            if (!IsOf(reader, mark, attribute))
                continue;
            var token = MetadataTokens.GetToken(mark.Parent);
            // Attributes also sit on parameters, properties or the assembly itself; those are
            // passed over. A token names table and row: 0x06000002 is the second method
            // definition.
            if (mark.Parent.Kind is HandleKind.MethodDefinition or HandleKind.FieldDefinition or HandleKind.TypeDefinition)
                found.Add(assembly.ManifestModule.ResolveMember(token)!);
        }

        return found;
    }

    private static bool IsOf(MetadataReader reader, CustomAttribute mark, Type attribute)
    {
        EntityHandle type;
        // An attribute declared in the scanned assembly has its constructor there as a definition;
        // one from elsewhere, such as ThreadStaticAttribute, is a member reference whose parent
        // names the type.
        if (mark.Constructor.Kind == HandleKind.MethodDefinition)
            type = reader.GetMethodDefinition((MethodDefinitionHandle)mark.Constructor).GetDeclaringType();
        else
            type = reader.GetMemberReference((MemberReferenceHandle)mark.Constructor).Parent;

        switch (type.Kind)
        {
            case HandleKind.TypeDefinition:
                var definition = reader.GetTypeDefinition((TypeDefinitionHandle)type);
                // Names are compared in place, so the attribute's type need not be loaded.
                // Metadata writes a missing namespace as empty text where reflection gives null.
                return reader.StringComparer.Equals(definition.Name, attribute.Name)
                    && reader.StringComparer.Equals(definition.Namespace, attribute.Namespace ?? "");
            case HandleKind.TypeReference:
                var reference = reader.GetTypeReference((TypeReferenceHandle)type);
                return reader.StringComparer.Equals(reference.Name, attribute.Name)
                    && reader.StringComparer.Equals(reference.Namespace, attribute.Namespace ?? "");
            // A generic attribute's constructor hangs on a type specification and so never
            // matches.
            default:
                return false;
        }
    }

    /// <summary>By files, since the compiler drops references that no code names.</summary>
    private static List<Assembly> FindOwnAssemblies() => Directory
        .EnumerateFiles(AppContext.BaseDirectory, "Velmoor*.dll")
        .Order(StringComparer.Ordinal)
        .Select(file => Assembly.Load(new AssemblyName(Path.GetFileNameWithoutExtension(file))))
        .ToList();
}
