/*
 * Lets a program play the game through lines of text. A background thread blocks on the input and
 * queues each line, and the frame update takes them out and calls the driver, so the game never
 * stalls on a read and the driver runs on the game's thread. A null in the queue stands for the
 * end of the input, and the game quits only after the lines before it are answered.
 */
using System.Collections.Concurrent;

namespace Velmoor.Game.DevTools.Automation;

/// <summary>
/// <c>./play --automation</c>: reads an entry point of the driver from each line, such as "TryRunMainMissionsOrganically 3",
/// and answers each with one line that begins with "true" or "false". The game ends with the input.
/// </summary>
public sealed class AutomationConsole : Component
{
    private readonly ConcurrentQueue<string?> _lines = new();

    public required TextWriter Output { get; init; }

    public static void Open(TextReader input, TextWriter output)
    {
        // The flag is thread-static, so Open has to be called on the thread that runs the frame
        // updates; set from the reader's thread it would not reach the driver.
        McpGameplayDebugDriver.IsAllowed = true;
        var console = new SceneObject("AutomationConsole") { SurvivesSceneLoads = true }.Add(new AutomationConsole { Output = output });
        var lines = console._lines;
        new Thread(() =>
        {
            while (input.ReadLine() is { } line)
                lines.Enqueue(line);
            // ReadLine gives null at the end of the input, and passing that on through the queue
            // keeps it behind commands still unanswered.
            lines.Enqueue(null);
        })
        { IsBackground = true }.Start();
    }

    protected override void OnFrameUpdate()
    {
        // One command a frame at most, answered in the order read.
        if (!_lines.TryDequeue(out var line))
            return;
        if (line is null)
            App.Quit();
        else
            Output.WriteLine(Answer(line));
    }

    public static string Answer(string line)
    {
        var message = "";
        // Names are matched with their case and number of words. "EnsureGoldReserve 500" fits,
        // while "EnsureGoldReserve", "EnsureGoldReserve x" or a number too large for a long falls
        // through to the refusal.
        var isDone = line.Split(' ', StringSplitOptions.RemoveEmptyEntries) switch
        {
            ["DebugStatus"] => Do(() => message = McpGameplayDebugDriver.DebugStatus),
            ["EnsureInstance"] => Do(() => McpGameplayDebugDriver.EnsureInstance()),
            ["TryMoveHeroToNearestEnemy"] => McpGameplayDebugDriver.TryMoveHeroToNearestEnemy(out message),
            ["TryMoveHeroToNearestGate"] => McpGameplayDebugDriver.TryMoveHeroToNearestGate(out message),
            ["TryRunMainMissionsOrganically", var text] when int.TryParse(text, out var count) =>
                McpGameplayDebugDriver.TryRunMainMissionsOrganically(count, out message),
            ["StopActiveRoutine"] => Do(McpGameplayDebugDriver.StopActiveRoutine),
            ["EnsureGoldReserve", var text] when long.TryParse(text, out var gold) => Do(() => McpGameplayDebugDriver.EnsureGoldReserve(gold)),
            ["CloseBlockingMissionUi"] => Do(McpGameplayDebugDriver.CloseBlockingMissionUi),
            _ => Refuse(),
        };
        return $"{(isDone ? "true" : "false")} {message}".TrimEnd();

        bool Refuse()
        {
            message = $"There is no entry point \"{line}\"; there are DebugStatus, EnsureInstance, TryMoveHeroToNearestEnemy, TryMoveHeroToNearestGate, "
                + "TryRunMainMissionsOrganically N, StopActiveRoutine, EnsureGoldReserve N, CloseBlockingMissionUi";
            return false;
        }

        // True here means that the call returned, as these entry points give no result of their
        // own.
        static bool Do(Action act)
        {
            act();
            return true;
        }
    }
}
