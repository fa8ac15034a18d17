/*
 * Decides, one call at a time, what the test player does next for a mission. Pursue picks between
 * Travel, which brings the hero to the mission's area, and FollowArrow, which handles the rest
 * once he is there. Both look for a gate that bars the way before they walk. The outcome is an
 * order to the walker or the hunter, a sum in the budget's toll, or a Journey for the map.
 */
using Velmoor.Game.DevTools.Autoplay.Screens;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Guidance;
using Velmoor.Game.Levels.Props;
using Velmoor.Game.Levels.Props.Gates;
using Velmoor.Game.Missions;
using Velmoor.Game.Missions.Rows;
using static Velmoor.Game.DevTools.Autoplay.Glance;

namespace Velmoor.Game.DevTools.Autoplay.World;

/// <summary>How the test player pursues a mission: to its area by map and passage, then after the arrow, paying gates.</summary>
internal sealed class Pursuit(Walker walker, Hunter hunter, Budget budget)
{
    private readonly Tolls _tolls = new();

    /// <summary>Where it wants the map to take it, if anywhere.</summary>
    public Journey? Journey { get; set; }

    public void Pursue(MissionData mission)
    {
        // Only Pay sets the toll again, so a gate that no longer matters leaves no old sum behind.
        budget.Toll = 0;
        // A mission without a tier of its own counts for the current one, and so causes no change
        // of difficulty.
        var tier = mission.GetTier() ?? Level.CurrentTier;
        if (mission.AreaKey.Length > 0 && !IsIn(mission.AreaKey, tier))
            Travel(mission.AreaKey, tier);
        else if (GpsManager.Instance!.GuidancePoint?.Position is { } goal)
            FollowArrow(mission, goal);
        else if (Objective == MissionObjective.CraftAnyItem)
            hunter.HuntEverywhere();
        else
            hunter.HuntOn(); // it is done in a screen, with what the hunt brings
    }

    /// <summary>By the map to the nearest waystone that is known, and from there on foot.</summary>
    public void Travel(string areaKey, int tier)
    {
        // Callers check IsIn first, since the result is used without a test for null.
        var step = TravelStep.To(areaKey, tier)!;
        if (step.IsOnFoot)
        {
            var passage = Scene.InPlay<AreaSwitchTrigger>().First(passage => passage.AreaKey == step.AreaKey);
            if (!TryPayWayTo(passage.Transform.Position))
                Enter(passage);
        }
        else if (hunter.FindPursuer() is { } pursuer)
        {
            hunter.Fight(pursuer);
        }
        else
        {
            // The map is asked for the step's area, which need not be the areaKey that was passed
            // in.
            Journey = new Journey(step.AreaKey, tier);
            walker.Stand($"opening the map for {step.AreaKey}");
        }
    }

    private void FollowArrow(MissionData mission, Vector3 goal)
    {
        // A gate before the goal outranks the objective, because the goal can't be reached until
        // it is paid.
        if (TryPayWayTo(goal))
            return;

        if (Scene.InPlay<AreaSwitchTrigger>().FirstOrDefault(IsAtGoal) is { } passage)
            Enter(passage);
        else if (Objective == MissionObjective.UnlockGate && Scene.InPlay<MapProp_Gate>().FirstOrDefault(IsAtGoal) is { } gate)
            Pay(gate);
        else if (Objective is MissionObjective.DefeatEnemy or MissionObjective.CollectGold or MissionObjective.CollectRaw)
            hunter.Hunt(goal);
        else if (Objective is MissionObjective.DefeatSpecificEnemy)
            hunter.Hunt(goal, mission.DataID);
        else
            walker.WalkTo(goal, "following the arrow");

        // Strictly less than 3 in all three dimensions: a thing 2.9 away is at the goal, one 3.0
        // away is not.
        bool IsAtGoal(Component thing) => Vector3.Distance(thing.Transform.Position, goal) < 3f;
    }

    private void Enter(AreaSwitchTrigger passage)
    {
        // A closed passage can't be entered, so he hunts beside it.
        if (ClosedPlaces.FindReason(passage.AreaKey, Level.CurrentTier) is not null)
            hunter.Hunt(passage.Transform.Position);
        else
            walker.WalkTo(passage.Transform.Position, $"walking to {passage.AreaKey}");
    }

    private bool TryPayWayTo(Vector3 goal)
    {
        if (_tolls.FindGateBefore(Here, goal) is not { } gate)
            return false;

        Pay(gate);
        return true;
    }

    private void Pay(MapProp_Gate gate)
    {
        // The toll is set even when the gold suffices. With 100 to pay, 99 gold sends him hunting
        // near the gate and 100 lets him walk to it.
        budget.Toll = gate.RestToPay;
        if (Gold < budget.Toll)
            hunter.Hunt(gate.Transform.Position);
        else
            walker.WalkTo(gate.Transform.Position, $"paying gate {gate.GateID}");
    }
}
