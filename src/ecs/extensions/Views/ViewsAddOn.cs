namespace Loam.ECS;

static class ViewsAddOn
{
    public static void Initialize()
    {
        WorldUtilities.InitComponentTypeId<ViewComponent>(isBlittable: true);
        WorldUtilities.SetAllComponentInHash<ViewComponent>(false);
        WorldStaticCallbacks.onInit += static world => world.AddModule<ViewsModule>();
    }
}
