/*
 * Turns the text parameters of an ability call into checked values while a row is being read. The
 * readers build on Optional, which answers null for an index past the end, and most complain
 * through Require, whose ArgumentException names the call, what was found and what was expected.
 * Args checks how many arguments there are and returns the call itself, so that it can stand in
 * front of a reader, as in call.Args(1).Number(0).
 */
using QV.Abilities;
using Velmoor.Game.Abilities.Tables;
using Velmoor.Game.Actors;

namespace Velmoor.Game.Abilities.Calls;

/// <summary>Reads the arguments of a call. Each reader throws when its argument is missing or wrong.</summary>
internal static class CallArguments
{
    extension(AbilityCall call)
    {
        public void Require(bool condition) => call.Require(condition, "other arguments");

        public void Require(bool condition, string expected)
        {
            if (!condition)
                throw new ArgumentException($"Invalid arguments for {call.Name}: found \"{string.Join(';', call.Parameters)}\", expected {expected}");
        }

        public AbilityCall Args(int count) => call.Args(count, count);

        public AbilityCall Args(int least, int most)
        {
            // Equal bounds are named once: Args(2) expects "2", Args(1, 2) expects "1 to 2".
            call.Require(call.Parameters.Count >= least && call.Parameters.Count <= most, least == most ? $"{least}" : $"{least} to {most}");
            return call;
        }

        public string? Optional(int index) => index < call.Parameters.Count ? call.Parameters[index] : null;

        public string Text(int index)
        {
            call.Require(!string.IsNullOrWhiteSpace(call.Optional(index)));
            return call.Parameters[index];
        }

        public string Status(int index)
        {
            call.Require(GameActor.IsStandardStatusKey(call.Optional(index)), "one of " + string.Join(", ", BuffTable.Statuses));
            return call.Parameters[index];
        }

        /// <summary>A number, a product or a placeholder.</summary>
        public string Value(int index)
        {
            AbilityValueResolver.CheckForm(call.Text(index));
            return call.Parameters[index];
        }

        // Only a missing argument gives the default. Text that is there but isn't a boolean makes
        // bool.Parse throw a FormatException, without the call's name that Require would add.
        public bool Flag(int index, bool otherwise) => call.Optional(index) is { } text ? bool.Parse(text) : otherwise;

        // Both bounds are allowed values. NaN fails every comparison and is therefore refused even
        // without bounds.
        public float Number(int index, float least = float.MinValue, float most = float.MaxValue)
        {
            var isNumber = QvBuffData.TryParseFloat(call.Optional(index), out var number);
            call.Require(isNumber && number >= least && number <= most, $"a number{Between(least, most)}");
            return number;
        }

        // Number includes its lower bound, so the smallest float above zero serves as "more than
        // 0": 0 itself is refused.
        public float PositiveNumber(int index, float most = float.MaxValue) => call.Number(index, float.Epsilon, most);
        public float Ratio() => call.Args(1).Number(0, 0f, 1f);

        public int Count(int index, int most = int.MaxValue)
        {
            var isNumber = AbilityValueResolver.TryParseInt(call.Optional(index), out var count);
            call.Require(isNumber && count >= 1 && count <= most, $"a whole number{Between(1, most)}");
            return count;
        }

        /// <summary>Finds whom the argument means; null for somebody who is missing.</summary>
        public Func<AbilityContext, GameActor?> Target(int index, string otherwise = "Owner") => (call.Optional(index) ?? otherwise) switch
        {
            "Owner" or "Self" => static context => context.Owner,
            "Attacker" => static context => context.Attacker.OrNull(),
            "Target" or "Defender" => static context => context.Defender.OrNull(),
            var name => throw new ArgumentException("Invalid ability target: " + name),
        };

        /// <summary>For calls of the form <c>Name(what; whom)</c>, where whom may be left out.</summary>
        public Func<AbilityContext, GameActor?> BuffTarget()
        {
            // What must be given and not blank; whom falls back to the owner. Target picks its
            // function at once, so a misspelt name throws while the row is read and not when the
            // ability acts.
            call.Args(1, 2).Text(0);
            return call.Target(1);
        }
    }

    private static string Between(float least, float most)
    {
        // Words the range for the error message: Ratio gives " from 0 up to 1", PositiveNumber
        // without a limit gives " above 0", and Number without bounds adds nothing.
        var from = least == float.Epsilon ? " above 0" : least > float.MinValue ? $" from {least}" : "";
        // The int limit is turned into a float on both sides of the comparison, so an uncapped
        // Count also passes for unlimited and reads only " from 1".
        return most < int.MaxValue ? $"{from} up to {most}" : from;
    }
}
