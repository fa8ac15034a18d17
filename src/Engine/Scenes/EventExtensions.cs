namespace Velmoor.Engine.Scenes;

/// <summary>For C# events whose listeners must not stop each other: <c>OnTicked.InvokeEach()</c>.</summary>
public static class EventExtensions
{
    /// <summary>Calls every listener. One that throws is logged, and the others go on.</summary>
    public static void InvokeEach(this Action? listeners) => listeners.InvokeEach(
        static listener => listener(), static (listener, failure) => Log.Exception(failure, listener.Target as EngineObject));

    /// <summary>As <see cref="InvokeEach(Action)"/>, for events with arguments, or with a report of their own.</summary>
    public static void InvokeEach<T>(this T? listeners, Action<T> call, Action<T, Exception> reportFailure) where T : Delegate
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try
            {
                call(listener);
            }
            catch (Exception failure)
            {
                reportFailure(listener, failure);
            }
        }
    }
}
