namespace Velmoor.Game.Actors.Control;

/// <summary>Lets a hero's legs go on running, or hold on to a mount, while the rest of him fights.</summary>
internal sealed class LegLayers(HeroBase hero)
{
    private const float ReleaseDelay = 0.25f; // bridges the gap between two blows on the run

    private float? _releaseTime;

    public void FollowAttack(bool wasAttacking)
    {
        SetLayer(HeroBase.ANIMLAYER_RIDING_UPPER, null, hero.isMounted && !hero.isAttacking);
        if (hero.isAttacking)
        {
            _releaseTime = null;
            SetWalking(hero.isMoving);
        }
        else if (wasAttacking && hero.isMoving && !hero.isMounted)
        {
            _releaseTime = Time.Now + ReleaseDelay;
        }
        else if (_releaseTime is null)
        {
            SetWalking(hero.isMoving && hero.isCastingSkill); // or he would slide away in the pose of his skill
        }
    }

    public void SetWalking(bool isWanted)
    {
        if (!isWanted)
            _releaseTime = null;

        var walks = isWanted && (hero.isAttacking || hero.isCastingSkill || _releaseTime is not null) && !hero.isMounted;
        var walksAlready = hero.animator.LayerWeight(hero.animator.LayerIndex(HeroBase.ANIMLAYER_WALKING_BOTTOM)) > 0f;
        if (walks != walksAlready) // starting the stride anew with each blow would make the legs jump
            SetLayer(HeroBase.ANIMLAYER_WALKING_BOTTOM, walks ? CharacterActor.ANIMSTATENAME_DEFAULT : null, walks);
    }

    public void CancelRelease() => _releaseTime = null;

    public void ReleaseWhenDue(float now)
    {
        if (now >= _releaseTime)
            SetWalking(false);
    }

    public void SetRiding(bool isRiding)
    {
        if (isRiding)
            SetWalking(false);

        var state = isRiding ? "Mount" : CharacterActor.ANIMSTATENAME_DEFAULT;
        SetLayer(HeroBase.ANIMLAYER_RIDING_BOTTOM, state, isRiding);
        SetLayer(HeroBase.ANIMLAYER_RIDING_UPPER, state, isRiding && !hero.isAttacking);
    }

    private void SetLayer(string name, string? state, bool isOn)
    {
        var layer = hero.animator.LayerIndex(name);
        if (state is not null && hero.animator.HasState(state, layer))
            hero.animator.Play(state, layer);
        if (layer >= 0)
            hero.animator.SetLayerWeight(layer, isOn ? 1f : 0f);
    }
}
