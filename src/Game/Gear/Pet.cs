/*
 * Keeps a companion near the party leader by steering a navigation agent each frame. Two heroes
 * matter: the leader gives the place to walk to, while the wearer held in _hero gives speed, warps
 * and healing. Bind swaps the wearer's subscriptions, and activation, equipping and deactivation
 * all go through it. Each frame Accompany ends in WalkTo or StandFacing, which record the gait
 * that the agent's settings then depend on.
 */
using Velmoor.Engine.Animation;
using Velmoor.Engine.Pathfinding;
using Velmoor.Game.Actors;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Heroes;
using Velmoor.Game.Levels;

namespace Velmoor.Game.Gear;

/// <summary>Walks after the leader at his pace, and is put beside him when it can't keep up. It does nothing without a leader.</summary>
public abstract class Pet : UniqueEquipment
{
    private const float FollowOffset = 3f;
    /// <summary>
    /// The gap between 6 and 4 stops it from dithering: at distance 5 a standing pet stays put,
    /// while a walking one goes on until it is within 4.
    /// </summary>
    private const float StartFollowingDistance = 6f;
    private const float StopFollowingDistance = 4f;
    /// <summary>
    /// Measured to the point behind the hero, not to the hero himself.
    /// </summary>
    private const float TeleportToFollowPositionDistance = 18f;
    private const float SpawnSideOffset = 1.5f;
    private const float NavMeshWarpSampleRadius = 10f;
    private const float GaitBlendSeconds = 0.06f;
    private const string BrakeState = "Brake";

    private HeroPlayer? _hero;
    private bool _isFollowingHero;
    private bool _isWalking;

    public required NavAgent agent { get; init; }
    public required Animator animator { get; init; }

    /// <summary>Its hero was healed.</summary>
    public EventList OnHeroHealed { get; } = new();

    /// <summary>
    /// Added once, since HandOverGold looks up the current wearer only when it runs.
    /// </summary>
    protected override void OnCreated() => OnGoldPickUp.Add(HandOverGold);

    protected override void OnActivated()
    {
        base.OnActivated();
        Bind(owner as HeroPlayer);
        LevelManager.OnDungeonNavmeshCreated += SetPosition;
    }

    /// <summary>
    /// Sealed so that kinds vary through Accompany and can't skip the leader check or the agent
    /// update.
    /// </summary>
    protected sealed override void OnFrameUpdate()
    {
        if (PartyManager.Instance?.LeaderHeroPlayer is not { } leader)
            return;
        base.OnFrameUpdate();
        Accompany(leader);
        agent.MakesRoom = !_isWalking; // nobody steps out of a pet, and in a foe it can't be seen
    }

    protected override void OnDeactivated()
    {
        Bind(null);
        base.OnDeactivated();
        LevelManager.OnDungeonNavmeshCreated -= SetPosition;
    }

    public override void Equip(EquipmentSaveData save, EquipmentDataBase data, GameActor wearer)
    {
        base.Equip(save, data, wearer);
        Bind(wearer as HeroPlayer);
        SetPosition();
        agent.StoppingDistance = 1f;
    }

    /// <summary>Puts it beside the leader.</summary>
    public void SetPosition()
    {
        if (PartyManager.Instance?.LeaderHeroPlayer is not { } leader)
            return;
        WarpNearPosition(GetSpawnPositionBesideHero(leader.Transform));
        // Counts as standing again, so the longer starting distance applies next.
        _isFollowingHero = false;
    }

    /// <summary>What its kind does in each frame.</summary>
    protected virtual void Accompany(HeroPlayer leader) => FollowHero(leader.Transform);

    protected void WalkTo(Vector3 place)
    {
        if (!agent.IsOnMesh)
            return;
        agent.Destination = place;
        ShowGait(isWalking: true);
    }

    protected void StandFacing(Vector3 place)
    {
        // The path is dropped only on the mesh, but gait and facing change either way.
        if (agent.IsOnMesh)
            agent.ResetPath();
        ShowGait(isWalking: false);
        // Looking at its own height turns it without tilting it up or down.
        Transform.LookAt(place with { Y = Transform.Position.Y });
    }

    private void ShowGait(bool isWalking)
    {
        // Brakes only on the change from walking to standing, so this must compare before the
        // field is overwritten.
        if (_isWalking && !isWalking && animator.HasState(BrakeState))
            animator.CrossFadeInSeconds(BrakeState, GaitBlendSeconds);
        _isWalking = isWalking;
        animator.SetFloat(CharacterActor.anim_y, isWalking ? 1f : 0f, GaitBlendSeconds, Time.Delta);
    }

    private void FollowHero(Transform hero)
    {
        if (!agent.IsOnMesh && !WarpNearPosition(hero.Position))
            return;

        // With the pet straight behind, 20 from the hero is 17 from this point, so it walks; 22
        // makes 19, so it is warped.
        var behind = hero.Position - hero.Forward * FollowOffset;
        var followPoint = FindGround(behind) ?? behind;
        var leash = _isFollowingHero ? StopFollowingDistance : StartFollowingDistance;
        if (Vector3.Distance(Transform.Position, followPoint) > TeleportToFollowPositionDistance && WarpNearPosition(followPoint))
            _isFollowingHero = false;
        else
            _isFollowingHero = Vector3.Distance(Transform.Position, hero.Position) > leash;

        if (_isFollowingHero)
            WalkTo(followPoint);
        else
            StandFacing(hero.Position);
    }

    /// <summary>
    /// Tries right, left, then behind, and settles for the hero's own spot if none has ground.
    /// </summary>
    private Vector3 GetSpawnPositionBesideHero(Transform hero) =>
        FindGround(hero.Position + hero.Right * SpawnSideOffset)
        ?? FindGround(hero.Position - hero.Right * SpawnSideOffset)
        ?? FindGround(hero.Position - hero.Forward * SpawnSideOffset)
        ?? hero.Position;

    private Vector3? FindGround(Vector3 near) =>
        Navigation.Sample(near, NavMeshWarpSampleRadius, out var ground, agent.Areas, agent.AgentType) ? ground.Position : null;

    /// <summary>
    /// The result tells whether the agent accepted the place; without ground nearby the raw
    /// position is tried.
    /// </summary>
    private bool WarpNearPosition(Vector3 position)
    {
        Transform.Position = FindGround(position) ?? position;
        return agent.Warp(Transform.Position);
    }

    private void Bind(HeroPlayer? hero)
    {
        // Unsubscribing first lets activation and equipping both bind the same hero without
        // doubling the handlers.
        if (_hero is not null)
        {
            _hero.OnEffectiveMovementSpeedChanged -= ApplyEffectiveMovementSpeed;
            _hero.OnWarped.Remove(SetPosition);
            _hero.OnHealExcludeLifeLeech.Remove(NoticeHealing);
        }

        _hero = hero;
        if (hero is null)
            return;
        hero.OnEffectiveMovementSpeedChanged += ApplyEffectiveMovementSpeed;
        hero.OnWarped.Add(SetPosition); // a new hero is built first and placed afterwards
        hero.OnHealExcludeLifeLeech.Add(NoticeHealing);
        // Applied at once, so the pet needn't wait for the next change of speed.
        ApplyEffectiveMovementSpeed(hero.EffectiveMovementSpeed);
    }

    private void ApplyEffectiveMovementSpeed(float speed) => agent.Speed = MathF.Max(0f, speed);

    /// <summary>A coin that it fetches sets off what its hero does with coins.</summary>
    private void HandOverGold() => _hero.OrNull()?.OnGoldPickUp.Invoke();

    private void NoticeHealing(int amount) => OnHeroHealed.Invoke();
}
