/*
 * Chooses a method for a task line by name and arguments, and compiles a delegate for it. Bind
 * gathers the marked methods of the task type and of BehaviourTree, keeps those that Fits accepts
 * and ranks them; MakeCall then bakes the arguments in. The delegate gets its tree only when
 * called, so all trees of a script can share it.
 */
using System.Linq.Expressions;
using System.Reflection;

namespace Velmoor.Engine.Behaviours;

/// <summary>Finds the method that a line of a script means, and makes a direct call of it, its arguments included.</summary>
internal static class TaskMethods
{
    public static (Action<BehaviourTree> Call, Type? DataType) Bind(Type taskType, string name, object[] arguments, Action<string> report)
    {
        // The object's own tasks come first and the sorting is stable, so in a full tie they win
        // over those of BehaviourTree, such as Wait.
        var sameName = FindAll(taskType).Concat(FindAll(typeof(BehaviourTree))).Where(method => method.Name == name).ToList();
        var method = sameName
            .Where(method => Fits(method.GetParameters(), arguments))
            .OrderBy(method => method.GetParameters().Length) // fewest left out
            .ThenByDescending(method => method.GetParameters().Zip(arguments).Count(pair => TypeOf(pair.First) == pair.Second.GetType()))
            .FirstOrDefault();
        if (method is not null)
            return (MakeCall(method, arguments), method.GetCustomAttribute<ScriptTaskAttribute>()!.DataType);

        report(sameName.Count == 0
            ? $"there is no task {name}"
            : $"{name} does not take these arguments, but {string.Join(" or ", sameName.Select(Describe))}");
        // A call that does nothing lets the compiler go on to further mistakes; the reported error
        // keeps the script from running.
        return (static _ => { }, null);
    }

    /// <summary>
    /// Reflection leaves out private methods of base classes, so a task to be inherited must be at
    /// least protected.
    /// </summary>
    private static IEnumerable<MethodInfo> FindAll(Type type) =>
        type.GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)
            .Where(method => method.IsDefined(typeof(ScriptTaskAttribute), inherit: true));

    private static bool Fits(ParameterInfo[] parameters, object[] arguments) =>
        arguments.Length <= parameters.Length
        && parameters.Skip(arguments.Length).All(parameter => parameter.HasDefaultValue)
        && parameters.Zip(arguments).All(pair => Takes(TypeOf(pair.First), pair.Second));

    /// <summary>
    /// A whole number may stand for a float, but 0.5 or 4.0 never for an int.
    /// </summary>
    private static bool Takes(Type type, object argument) => type == argument.GetType() || (type == typeof(float) && argument is int);

    private static Type TypeOf(ParameterInfo parameter) => Nullable.GetUnderlyingType(parameter.ParameterType) ?? parameter.ParameterType;

    private static Action<BehaviourTree> MakeCall(MethodInfo method, object[] arguments)
    {
        var tree = Expression.Parameter(typeof(BehaviourTree));
        // Tasks is typed as object, hence the cast to the declaring type in the call below.
        var target = method.DeclaringType == typeof(BehaviourTree) ? (Expression)tree : Expression.Property(tree, nameof(BehaviourTree.Tasks));
        // Expression.Constant refuses a boxed int for a float parameter, so 4 must become 4f
        // first. Arguments left out take the default value.
        var values = method.GetParameters().Select((parameter, i) => Expression.Constant(
            i >= arguments.Length ? parameter.DefaultValue : TypeOf(parameter) == typeof(float) ? Convert.ToSingle(arguments[i]) : arguments[i],
            parameter.ParameterType));
        var call = Expression.Call(Expression.Convert(target, method.DeclaringType!), method, values);
        // A bool is handed to Complete, so such a task ends at each call; otherwise the method
        // must call Complete itself.
        var body = method.ReturnType == typeof(bool) ? Expression.Call(tree, nameof(BehaviourTree.Complete), null, call) : call;
        return Expression.Lambda<Action<BehaviourTree>>(body, tree).Compile();
    }

    private static string Describe(MethodInfo method) =>
        $"({string.Join(", ", method.GetParameters().Select(parameter => (parameter.HasDefaultValue ? "optional " : "") + parameter.Name))})";
}
